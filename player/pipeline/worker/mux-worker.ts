/** The entry of the worker that runs the pipeline off the page's thread. */

import { createMuxCommands } from "./mux-commands.ts";

const obey = createMuxCommands(self);
self.addEventListener("message", ({ data }) => obey(data));
