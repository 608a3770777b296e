import type { Logger } from "#logging";
import type { PlayerEmitter } from "../base/events.ts";
import { PLAYER_TAG } from "../base/log.ts";

/** It hears when playback fails. */
interface AskingPlayer extends PlayerEmitter {
  readonly logger: Logger;
}

/** Resolves even when the browser refuses. */
export async function askToPlay(
  video: HTMLVideoElement,
  player: AskingPlayer,
  refusal: string,
): Promise<void> {
  // An element whose buffers nobody fills any more would never answer.
  let giveUp = () => {};
  const failure = new Promise<void>((resolve) => {
    giveUp = resolve;
  });
  player.once("error", giveUp);
  try {
    await Promise.race([video.play(), failure]);
  } catch (reason) {
    player.logger.i(PLAYER_TAG, refusal, reason);
  } finally {
    player.off("error", giveUp);
  }
}
