import type { WebPlayer } from "../../web-player.ts";

/** Also when the film has changed meanwhile. */
export function isInPictureInPicture({ video }: WebPlayer): boolean {
  return video !== undefined && document.pictureInPictureElement === video;
}

/** A browser may refuse, and there is nothing that the user could do about it. */
export async function togglePictureInPicture(player: WebPlayer): Promise<void> {
  try {
    if (document.pictureInPictureElement) await document.exitPictureInPicture();
    else await player.requestPictureInPicture();
  } catch (reason) {
    player.logger.i("controls-context", "picture in picture refused", reason);
  }
}
