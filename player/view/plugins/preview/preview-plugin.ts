/*
 * Ties a ThumbnailTrack to the player's previewUrl and answers questions about thumbnails from it.
 * Setting previewUrl loads a track, and a new source clears it, so previewUrl has to be set after
 * src to take effect for the new film.
 */
import { maskAddresses } from "#telemetry";
import { PreviewPluginBase } from "../../plugin/known-plugins.ts";
import { listen } from "../../plugin/listen.ts";
import type { WebPlayer } from "../../web-player.ts";
import type { ThumbnailCue } from "./thumbnail-cues.ts";
import { ThumbnailTrack } from "./thumbnail-track.ts";

const TAG = "preview-plugin";

/** Thumbnails for the timeline, from the WebVTT file that the player's `previewUrl` names. */
export class PreviewPlugin extends PreviewPluginBase {
  private player: WebPlayer | undefined;
  /**
   * The message of a failed load can contain the track's full address, so it is masked before
   * logging.
   */
  private readonly track = new ThumbnailTrack((error) => {
    this.player?.logger.e(TAG, maskAddresses(String(error)));
  });

  get hasPreview(): boolean {
    return this.track.hasPreview;
  }

  getImgByTime(seconds: number): ThumbnailCue | undefined {
    return this.track.getImgByTime(seconds);
  }

  override beforeInstall(player: WebPlayer): void {
    this.player = player;
    listen(player, {
      // A new film has other thumbnails: its page names them afterwards.
      "attribute:change:src": () => this.track.clear(),
      "attribute:change:previewurl": () => this.load(),
    });
  }

  override afterInstall(): void {
    this.load();
  }

  /**
   * Also aborts a load that is still under way.
   */
  override afterUninstall(): void {
    this.track.clear();
  }

  private load(): void {
    // Without a player the address is empty, which ends in clearing the track.
    const { previewUrl = "", logger } = this.player ?? {};
    logger?.i(TAG, "load", maskAddresses(previewUrl));
    // The promise isn't awaited, as load hands its errors to the callback above.
    if (previewUrl) this.track.load(previewUrl);
    else this.track.clear();
  }
}
