// The program of a process that draws one stretch of a film and ends. It is stopped by cutting the
// connection to it, which the end of the service does too.
import { drawStretch, type Stretch } from "./draw-stretch.ts";

const stopping = new AbortController();
process.once("disconnect", () => stopping.abort());
process.once("message", async (stretch: Stretch) => {
  try {
    await drawStretch(stretch, stopping.signal, (frames) => {
      if (process.connected) process.send?.(frames);
    });
    process.exit(0);
  } catch (error) {
    console.error(error);
    process.exit(1);
  }
});
