/** The entry of a worker whose ticks keep the player's timers going while the page is hidden. */

import { TickWorkerCommand } from "../records/worker-messages.ts";

const TICK_MS = 40;
let timer: ReturnType<typeof setInterval> | undefined;

self.addEventListener("message", ({ data }) => {
  clearInterval(timer);
  if (data.cmd === TickWorkerCommand.START)
    timer = setInterval(() => self.postMessage({}), TICK_MS);
});
