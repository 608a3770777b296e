const HIDE_DELAY = 3000;

/** Hides the play bar a while after the last sign of the user, as soon as nothing keeps it. */
export class PanelVisibility {
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isOver = false;

  constructor(
    private readonly mayHide: () => boolean,
    private readonly show: (isShown: boolean) => void,
  ) {
    this.restart();
  }

  reveal(): void {
    this.stop();
    this.show(true);
  }

  restart(): void {
    this.stop();
    if (this.isOver) return;
    this.timer = setTimeout(() => {
      this.timer = undefined;
      if (this.mayHide()) this.show(false);
      else this.restart();
    }, HIDE_DELAY);
  }

  /** At once, unless something keeps the bar. */
  hide(): void {
    if (!this.mayHide()) return;
    this.stop();
    this.show(false);
  }

  hideWhenIdle(): void {
    if (this.timer === undefined) this.hide();
  }

  destroy(): void {
    this.isOver = true;
    this.stop();
  }

  private stop(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
