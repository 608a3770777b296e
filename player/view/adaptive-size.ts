import type { Logger } from "#logging";

const TAG = "adaptive-size";

/** The box of each container: one outlives its player, and would count twice beside the next. */
const boxes = new WeakMap<HTMLElement, HTMLElement>();

/**
 * An invisible box that gives a container the film's shape where the page sets only one of its
 * dimensions, or none.
 */
export class AdaptiveSizeBox {
  private readonly box = document.createElement("div");
  private readonly observer = new ResizeObserver(() => this.resizeSoon());
  private nextFrame = 0;
  private videoSize = { width: 300, height: 150 };

  constructor(
    private readonly logger: Logger,
    private readonly container: HTMLElement,
  ) {
    boxes.get(container)?.remove();
    boxes.set(container, this.box);
    this.box.className = "vesk-player-size";
    this.setSize(this.videoSize.width, this.videoSize.height);
    container.append(this.box);
    this.observer.observe(container);
    this.resize();
  }

  updateVideoSize(width: number, height: number): void {
    this.logger.i(TAG, "update video size", width, height, width / height);
    this.videoSize = { width, height };
    this.resize();
  }

  /** The box stays: the page keeps its layout. */
  destroy(): void {
    this.logger.i(TAG, "destroy");
    this.observer.disconnect();
    cancelAnimationFrame(this.nextFrame);
  }

  /** Browsers report it as an error of the page when an observer changes what it observes. */
  private resizeSoon(): void {
    cancelAnimationFrame(this.nextFrame);
    this.nextFrame = requestAnimationFrame(() => this.resize());
  }

  private resize(): void {
    const { width, height } = this.videoSize;
    const limits = this.measure();
    if (!(width > 0 && height > 0)) return;
    const isWidthSet = limits.width > 0 && limits.width !== limits.minWidth;
    const isHeightSet = limits.height > 0 && limits.height !== limits.minHeight;
    if (isWidthSet && isHeightSet) return;
    if (isHeightSet) {
      const fitting = (limits.height * width) / height;
      this.setSize(within(fitting, limits.minWidth, limits.maxWidth), limits.height);
    } else if (isWidthSet) {
      const fitting = (limits.width * height) / width;
      this.setSize(limits.width, within(fitting, limits.minHeight, limits.maxHeight));
    } else this.setSize(width, height);
  }

  /** What the container measures without the box. */
  private measure() {
    this.box.remove();
    const style = getComputedStyle(this.container);
    const limits = {
      width: pixels(style.width),
      minWidth: pixels(style.minWidth),
      maxWidth: pixels(style.maxWidth),
      height: pixels(style.height),
      minHeight: pixels(style.minHeight),
      maxHeight: pixels(style.maxHeight),
    };
    this.container.prepend(this.box);
    return limits;
  }

  private setSize(width: number, height: number): void {
    this.box.style.width = `${width}px`;
    this.box.style.height = `${height}px`;
  }
}

/** 0 for what isn't a length, such as "auto" and "50%". */
function pixels(length: string): number {
  return /^\d+(\.\d+)?px$/.test(length) ? Number.parseFloat(length) : 0;
}

/** A limit of 0 is none. */
function within(size: number, min: number, max: number): number {
  const limited = max > 0 ? Math.min(size, max) : size;
  return Math.max(limited, min);
}
