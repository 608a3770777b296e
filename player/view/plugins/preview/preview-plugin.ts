import { maskAddresses } from "#telemetry";
import { PlayerEvents } from "../../events.ts";
import { PreviewPluginBase } from "../../plugin/known-plugins.ts";
import type { WebPlayer } from "../../web-player.ts";
import { PLUGIN_VERSION } from "../version.ts";
import type { ThumbnailCue } from "./thumbnail-cues.ts";
import { ThumbnailTrack } from "./thumbnail-track.ts";

const TAG = "preview-plugin";

/** Thumbnails for the timeline, from the WebVTT file that the player's `previewUrl` names. */
export class PreviewPlugin extends PreviewPluginBase {
  static readonly version = PLUGIN_VERSION;

  private player: WebPlayer | undefined;
  private readonly track = new ThumbnailTrack((error) => {
    this.player?.logger.e(TAG, String(error));
  });

  get hasPreview(): boolean {
    return this.track.hasPreview;
  }

  getImgByTime(seconds: number): ThumbnailCue | undefined {
    return this.track.getImgByTime(seconds);
  }

  override beforeInstall(player: WebPlayer): void {
    this.player = player;
    player.on(PlayerEvents.ATTRIBUTE_CHANGE_SRC, this.clear);
    player.on(PlayerEvents.ATTRIBUTE_CHANGE_PREVIEW_URL, this.load);
  }

  override afterInstall(): void {
    this.load();
  }

  override afterUninstall(player: WebPlayer): void {
    this.clear();
    player.off(PlayerEvents.ATTRIBUTE_CHANGE_SRC, this.clear);
    player.off(PlayerEvents.ATTRIBUTE_CHANGE_PREVIEW_URL, this.load);
  }

  /** A new film has other thumbnails: its page names them afterwards. */
  private readonly clear = () => this.track.clear();

  private readonly load = () => {
    const { previewUrl } = this.player ?? {};
    if (!previewUrl) return this.clear();
    this.player?.logger.i(TAG, "load", maskAddresses(previewUrl));
    this.track.load(previewUrl);
  };
}
