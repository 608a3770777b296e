import type { Serializable } from "node:child_process";

/** Settles when it is sent. */
type Tell<News extends Serializable> = (news: News) => Promise<void>;

/**
 * The program of a process that `runApart` starts: it does its work once and ends. It is stopped by cutting the
 * connection to it, which the end of the service does too.
 */
export function workApart<Told, News extends Serializable>(
  work: (told: Told, signal: AbortSignal, tell: Tell<News>) => Promise<void>,
): void {
  const stopping = new AbortController();
  const tell = (news: News) =>
    new Promise<void>((resolve) => {
      if (process.connected) process.send?.(news, undefined, undefined, () => resolve());
      else resolve();
    });
  process.once("disconnect", () => stopping.abort());
  process.once("message", async (told: Told) => {
    try {
      await work(told, stopping.signal, tell);
      process.exit(0);
    } catch (error) {
      console.error(error);
      process.exit(1);
    }
  });
}
