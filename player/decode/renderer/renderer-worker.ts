/** The entry of the worker that draws. */

import { createRendererCommands } from "./renderer-commands.ts";

const obey = createRendererCommands(self);
self.addEventListener("message", ({ data }) => obey(data));
