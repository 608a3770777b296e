import type { WebPlayer } from "../../web-player.ts";

/** A browser may refuse, and there is nothing that the user could do about it. */
export async function togglePictureInPicture(player: WebPlayer): Promise<void> {
  try {
    if (document.pictureInPictureElement) await document.exitPictureInPicture();
    else await player.requestPictureInPicture();
  } catch (reason) {
    player.logger.i("controls-context", "picture in picture refused", reason);
  }
}
