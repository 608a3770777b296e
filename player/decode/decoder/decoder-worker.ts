/** The entry of the worker that decodes. */

import { createDecoderCommands } from "./decoder-commands.ts";

const obey = createDecoderCommands(self);
self.addEventListener("message", ({ data }) => obey(data));
