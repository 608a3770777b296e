/*
 * Turns pictures that arrive later, by id, into promises. `request` files an entry and hands its
 * id to `ask`; whoever calls `settle` with that id ends the wait, be it the deliverer, the timer
 * or `destroy`.
 */
import type { Logger } from "#logging";
import { PLAYER_TAG } from "../base/log.ts";

const TIMEOUT = 500;

type Picture = ImageData | undefined;

interface ScreenshotRequest {
  timer: number;
  callback(picture: Picture): void;
}

/** Pictures that were asked for and haven't come yet. */
export class Screenshots {
  private lastId = 1;
  private readonly pending = new Map<string, ScreenshotRequest>();

  constructor(private readonly logger: Logger) {}

  /** Resolves with nothing when no picture comes in time. */
  request(ask: (id: string) => void): Promise<Picture> {
    const id = `${++this.lastId}`;
    return new Promise((callback) => {
      const timer = window.setTimeout(() => {
        this.logger.i(PLAYER_TAG, `screenshot[${id}] timeout.`);
        this.settle(id, undefined);
      }, TIMEOUT);
      // Filed before `ask` runs, so that an answer given within that very call finds its entry.
      this.pending.set(id, { timer, callback });
      this.logger.i(PLAYER_TAG, `screenshot[${id}] kernel`);
      ask(id);
    });
  }

  settle(id: string, picture: Picture): void {
    const request = this.pending.get(id);
    // An answer after the timeout, or a second one, ends here.
    if (!request) {
      this.logger.i(PLAYER_TAG, `screenshot[${id}] not found.`);
      return;
    }
    clearTimeout(request.timer);
    this.pending.delete(id);
    request.callback(picture);
  }

  /** Nobody is left waiting. */
  destroy(): void {
    // A Map may lose the visited entry while it is iterated.
    for (const id of this.pending.keys()) this.settle(id, undefined);
  }
}
