/** The controls are sized in em, so that they scale with the player as a whole. */
export function fontSizeFor(width: number): string {
  if (width >= 1280) return "24px";
  if (width >= 640) return "18px";
  return width >= 200 ? "12px" : "11px";
}

/** Keeps the font size of elements in step with the width of one. */
export class FontSizeObserver {
  private observer: ResizeObserver | undefined;

  start(
    target: HTMLElement,
    elements: HTMLElement[],
    onResize?: (entries: ResizeObserverEntry[]) => void,
  ): void {
    const apply = (width: number) => {
      for (const { style } of elements) style.fontSize = fontSizeFor(width);
    };
    apply(target.clientWidth);
    this.observer ??= new ResizeObserver((entries) => {
      onResize?.(entries);
      for (const { contentRect } of entries) apply(contentRect.width);
    });
    this.observer.observe(target);
  }

  stop(): void {
    this.observer?.disconnect();
    this.observer = undefined;
  }
}
