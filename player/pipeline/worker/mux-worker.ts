/** The entry of the worker that runs the pipeline off the page's thread. */

import { MuxWorkerCommand } from "../records/worker-messages.ts";
import { createMuxCommands } from "./mux-commands.ts";

let obey = createMuxCommands(self);
self.addEventListener("message", ({ data }) => {
  obey(data);
  if (data.cmd !== MuxWorkerCommand.DESTROY) return;
  obey = createMuxCommands(self);
  self.postMessage(data);
});
