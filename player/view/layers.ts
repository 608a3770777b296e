import { SubContainerType } from "./base/enums.ts";
import { addPageStyles } from "./base/page-styles.ts";
import { IS_MOBILE } from "./base/platform.ts";
import css from "./player.css?inline";

addPageStyles(css);

/** A transparent picture: the element then draws neither a poster of its own nor the first frame. */
const POSTER_PLACEHOLDER =
  "data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAACAAAAAgCAYAAABzenr0AAAAGklEQVR42u3BAQEAAACCIP+vbkhAAQAAAO8GECAAAcm1w7EAAAAASUVORK5CYII=";

/** Where a background is sized by other words than a picture. */
const backgroundSizes: Readonly<Record<string, string>> = {
  fill: "100% 100%",
  none: "auto",
  "scale-down": "contain",
};

/** The elements that one player puts into its container: the picture, and what lies over it. */
export class Layers {
  readonly video = document.createElement("video");
  readonly videoLayer = createLayer("vesk-player-video");
  readonly interactiveLayer = createLayer("vesk-player-video-interactive");
  private readonly posterLayer = document.createElement("div");
  private shownCanvas: HTMLCanvasElement | undefined;
  private subContainers = 0;

  constructor(
    readonly container: HTMLElement,
    /** What the ids of sub-containers begin with. */
    private readonly id: string,
  ) {
    this.posterLayer.dataset.xqRole = "poster";
    this.videoLayer.append(this.posterLayer, this.video);
    this.video.controls = false;
    container.classList.add("vesk-player");
    container.setAttribute("role", "player");
    container.append(this.videoLayer, this.interactiveLayer);
  }

  get canvas(): HTMLCanvasElement | undefined {
    return this.shownCanvas;
  }

  /** Shows a canvas in the place of the video element, or the element again. */
  showCanvas(canvas: HTMLCanvasElement | undefined): void {
    if (this.shownCanvas !== canvas) this.shownCanvas?.remove();
    this.shownCanvas = canvas;
    if (canvas) this.videoLayer.prepend(canvas);
    this.video.style.display = canvas ? "none" : "block";
  }

  /** The way in which the picture fills its box, as the container's style has it. */
  get objectFit(): string {
    return this.container.style.objectFit;
  }

  applyObjectFit(): void {
    this.video.style.objectFit = this.objectFit;
    if (this.shownCanvas) this.shownCanvas.style.objectFit = this.objectFit;
  }

  /** On a desktop a layer of its own draws the poster, which then fits like the picture. */
  drawPoster(poster: string): void {
    const { style, classList } = this.posterLayer;
    if (IS_MOBILE) {
      this.video.poster = poster;
      this.hidePoster();
      return;
    }
    this.video.poster = poster && POSTER_PLACEHOLDER;
    classList.toggle("vesk-player-poster", poster !== "");
    style.backgroundImage = poster && `url(${JSON.stringify(poster)})`;
    style.backgroundSize = backgroundSizes[this.objectFit] ?? (this.objectFit || "contain");
  }

  revealPoster(): void {
    this.posterLayer.style.display = IS_MOBILE ? "none" : "block";
  }

  hidePoster(): void {
    this.posterLayer.style.display = "none";
  }

  get isPosterShown(): boolean {
    return this.posterLayer.style.display !== "none";
  }

  addHostPlayerElement(): HTMLDivElement {
    const element = createLayer("vesk-player-pirel");
    this.videoLayer.append(element);
    return element;
  }

  createSubContainer(type: SubContainerType): HTMLDivElement {
    const element = document.createElement("div");
    element.id = `${this.id}-sub-${this.subContainers++}`;
    const parents = {
      [SubContainerType.VIDEO]: this.videoLayer,
      [SubContainerType.VIDEO_INTERACTIVE]: this.interactiveLayer,
      [SubContainerType.DEFAULT]: this.container,
    };
    parents[type].append(element);
    return element;
  }

  destroy(): void {
    this.videoLayer.remove();
    this.interactiveLayer.remove();
  }
}

function createLayer(className: string): HTMLDivElement {
  const element = document.createElement("div");
  element.className = className;
  return element;
}
