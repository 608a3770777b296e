import { StereoType } from "#player/base";
import { type Report, ReportTypes } from "#player/kernel";
import { SubContainerType } from "../../base/enums.ts";
import { addPageStyles } from "../../base/page-styles.ts";
import { pluginOf } from "../../plugin/known-plugins.ts";
import { listen } from "../../plugin/listen.ts";
import type { WebPlayer } from "../../web-player.ts";
import css from "./alpha-video.css?inline";
import { AlphaVideoRenderer } from "./alpha-video-renderer.ts";
import type { PackedLayout } from "./packed-frame.ts";

addPageStyles(css);

const TAG = "alpha-video";
/** On the pictures that show the frames as they are. */
const HIDDEN_CLASS = "vesk-player-alpha-video";

export interface AlphaVideoOptions {
  type?: PackedLayout;
  /** Draw any film so, or none; left out, those that say they are packed. */
  active?: boolean;
}

/** Shows films with see-through parts, whose frames hold colours and opacity side by side. */
export class AlphaVideoPlugin extends pluginOf("AlphaVideoPlugin") {
  private player: WebPlayer | undefined;
  private layer: HTMLElement | undefined;
  private renderer: AlphaVideoRenderer | undefined;
  private wish: boolean | undefined;
  /** As the film itself says. */
  private namedType: PackedLayout | undefined;
  /** Films to look around in are drawn by others. */
  private isSupported = true;

  get active(): boolean {
    return this.renderer?.active === true && this.isSupported && this.isWanted;
  }

  set active(active: boolean | undefined) {
    this.wish = active;
    if (this.isWanted) this.start();
    else this.stop();
  }

  /** Nothing for what the film says. */
  set type(type: PackedLayout | undefined) {
    this.renderer?.updateType(type ?? this.namedType ?? "2:1");
  }

  override beforeInstall(player: WebPlayer): void {
    this.player = player;
    listen(player, {
      "attribute:change:src": () => this.onSource(),
      manifestparsed: ({ stereoType }) => this.onManifest(player, stereoType),
      loadedmetadata: () => this.start(),
      // The picture that a paused film is sought to may come before the element lets it be read.
      canplaythrough: () => this.renderer?.redraw("film is ready"),
      report: (report) => this.onReport(report),
      videorendererchange: () => this.onPictureElement(player),
      objectfitchange: () => this.renderer?.updateObjectFit(player.objectFit),
    });
  }

  override afterInstall(player: WebPlayer, options: AlphaVideoOptions = {}): void {
    const layer = player.createSubContainer(SubContainerType.VIDEO);
    const whole = { width: "100%", height: "100%" };
    Object.assign(layer.style, whole, { position: "absolute", top: "0", left: "0" });
    layer.style.display = "none";
    const canvas = document.createElement("canvas");
    Object.assign(canvas.style, whole, { display: "block" });
    layer.append(canvas);
    // Below all that other plugins lay over the picture.
    player.video?.after(layer);
    this.layer = layer;
    this.renderer = new AlphaVideoRenderer(player.logger, player, canvas, layer);
    if (options.type) this.type = options.type;
    if (options.active !== undefined) this.wish = options.active;
    this.renderer.updateObjectFit(player.objectFit);
  }

  override afterUninstall(): void {
    this.stop();
    this.renderer?.destroy();
    this.renderer = undefined;
    this.player = undefined;
    this.removeAllListeners();
  }

  private get isWanted(): boolean {
    return this.wish ?? this.namedType !== undefined;
  }

  private start(): void {
    if (!this.isWanted || !this.isSupported) return;
    this.showResult(true);
    this.renderer?.start();
  }

  private stop(): void {
    this.showResult(false);
    this.renderer?.stop();
  }

  /** In the place of the packed frames. */
  private showResult(isShown: boolean): void {
    if (this.layer) this.layer.style.display = isShown ? "block" : "none";
    for (const element of [this.player?.video, this.player?.canvas])
      element?.classList.toggle(HIDDEN_CLASS, isShown);
  }

  private onPictureElement(player: WebPlayer): void {
    player.logger.i(TAG, "draws from", player.canvas ? "canvas" : "video");
    this.showResult(this.active);
  }

  private onSource(): void {
    this.namedType = undefined;
    this.renderer?.reset();
    this.stop();
  }

  private onReport(report: Report): void {
    if (report.type === ReportTypes.MEDIA_INFO) {
      const { fps, width, height } = report.value;
      if (!fps) return;
      this.renderer?.updateFps(fps);
      if (width && height) this.renderer?.updateVideoSize(width, height);
    } else if (report.type === ReportTypes.METADATA) {
      const type = findLayout(report.value);
      if (!type) return;
      this.namedType = type;
      this.type = type;
      this.start();
    }
  }

  private onManifest(player: WebPlayer, stereoType: number = StereoType.Normal): void {
    this.isSupported = stereoType === StereoType.Normal;
    // Pixels of another origin can't be read otherwise.
    if (this.isSupported) player.crossOrigin = "anonymous";
  }
}

/** By the mark in the description that the film carries. */
function findLayout(metadata: unknown): PackedLayout | undefined {
  if (typeof metadata !== "object" || metadata === null || !("desc" in metadata)) return undefined;
  const { desc } = metadata;
  if (typeof desc !== "string") return undefined;
  if (desc.includes("alphaVideo_1")) return "1:1";
  return desc.includes("alphaVideo_2") ? "2:1" : undefined;
}
