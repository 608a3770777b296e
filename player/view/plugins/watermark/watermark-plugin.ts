/*
 * Moves a marked element of the page into a layer of its own and keeps that layer over the whole
 * player or exactly over the picture. showContainer() decides on visibility and class, and place()
 * turns the margins around the picture into an inset. place() runs when the player or its main
 * container changes size and when the fit is set. If no marked element is found at installation,
 * there is no layer and these calls do nothing.
 */
import { SubContainerType } from "../../base/enums.ts";
import { addPageStyles } from "../../base/page-styles.ts";
import { pluginOf } from "../../plugin/known-plugins.ts";
import { listen } from "../../plugin/listen.ts";
import type { WebPlayer } from "../../web-player.ts";
import { pictureMargins } from "./picture-margins.ts";
import css from "./watermark.css?inline";

addPageStyles(css);

export interface WatermarkOptions {
  /** "video" covers the picture alone, anything else the whole player. */
  fit?: string;
}

/** Lays an element of the page over the picture: the one with the attribute "vesk-player-watermark". */
export class WatermarkPlugin extends pluginOf("WatermarkPlugin") {
  private player: WebPlayer | undefined;
  private container: HTMLElement | undefined;
  private currentFit = "fill";
  private readonly observer = new ResizeObserver(() => this.place());

  get fit(): string {
    return this.currentFit;
  }

  set fit(fit: string) {
    // An inline inset outweighs the style sheet, so one left from "video" would hold the layer to
    // the picture after a change to "fill".
    if (this.container && this.currentFit === "video") this.container.style.inset = "";
    // Must come before the two calls below, which read it.
    this.currentFit = fit;
    this.showContainer();
    this.place();
  }

  override afterInstall(player: WebPlayer, options: WatermarkOptions = {}): void {
    this.player = player;
    // Set on the field, as there is no layer to update yet.
    this.currentFit = options.fit === "video" ? "video" : "fill";
    listen(player, { resize: () => this.place() });

    const { mainContainer } = player;
    // Matches the attribute with an empty value only, and takes the first such element.
    const watermark = mainContainer?.querySelector('[vesk-player-watermark=""]');
    if (!mainContainer || !watermark) return;
    this.container = player.createSubContainer(SubContainerType.VIDEO);
    this.showContainer();
    // This moves the element out of its place in the page, so it later goes away together with the
    // layer.
    this.container.append(watermark);
    this.observer.observe(mainContainer);
  }

  override beforeUninstall(player: WebPlayer): void {
    if (this.container) player.removeSubContainer(this.container);
    this.observer.disconnect();
    this.player = undefined;
    this.container = undefined;
  }

  private showContainer(): void {
    if (!this.container) return;
    const followsPicture = this.fit === "video";
    // Where the picture lies isn't known before its size.
    const isPlaceKnown = !followsPicture || Boolean(this.player?.videoWidth);
    // An empty value hands the display back to the style sheet.
    this.container.style.display = isPlaceKnown ? "" : "none";
    this.container.className = `vesk-player-watermark-${followsPicture ? "video" : "fill"}`;
  }

  private place(): void {
    const { container, player } = this;
    if (!container || !player?.videoLayer || this.fit !== "video") return;
    // The picture's size may have become known since the last call, and then the layer has to
    // appear.
    this.showContainer();
    const picture = { width: player.videoWidth, height: player.videoHeight };
    // A size of zero would make the proportions below useless, as they are quotients.
    if (!picture.width || !picture.height) return;
    // Its own size, which isn't the measured one while the whole player lies on its side.
    const { clientWidth: width, clientHeight: height } = player.videoLayer;
    const { x, y } = pictureMargins({ width, height }, picture);
    // The first value is for top and bottom, the second for left and right, so y comes first. A
    // picture of 1920 by 1080 in a layer of 640 by 480 gives "60px 0px".
    container.style.inset = `${y}px ${x}px`;
  }
}
