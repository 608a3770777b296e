import { Store } from "../../base/store.ts";
import { listen } from "../../plugin/listen.ts";
import { FloatLayer } from "../base/enums.ts";
import type { Point } from "../base/pointer-fraction.ts";
import type { ControlsContext } from "./controls-context.ts";
import { PanelVisibility } from "./panel-visibility.ts";

interface PanelState {
  /** The pointer rests on the bottom controls. */
  panelHover: boolean;
  /** A `FloatLayer`, or that of a plugin's list. */
  floatLayerId: number;
  isShown: boolean;
  /** Where the context menu was asked for. */
  contextMenu: Point | undefined;
  /** Of the control bar, in pixels. */
  width: number;
  height: number;
}

/** What the play bar and the picture around it share: when the bar shows, and what is open. */
export class PanelContext extends Store<PanelState> {
  readonly visibility: PanelVisibility;
  private isPointerInside = false;
  private readonly removals: (() => void)[];

  constructor(
    controls: ControlsContext,
    readonly container: HTMLElement,
  ) {
    super({
      panelHover: false,
      floatLayerId: FloatLayer.NONE,
      isShown: true,
      contextMenu: undefined,
      width: container.clientWidth,
      height: container.clientHeight,
    });
    const mayHide = () =>
      !controls.state.paused &&
      !controls.state.error &&
      this.state.floatLayerId === FloatLayer.NONE &&
      !this.state.panelHover &&
      // Buttons keep the focus after a click: only that of the keyboard counts.
      !container.querySelector(".vesk-video-area :focus-visible");
    this.visibility = new PanelVisibility(mayHide, (isShown) => {
      this.update(isShown ? { isShown } : { isShown, floatLayerId: FloatLayer.NONE });
    });
    const reveal = () => this.visibility.reveal();
    let { error, paused } = controls.state;
    this.removals = [
      listen(controls.deps.player, { pause: reveal, error: reveal }),
      controls.subscribe(() => {
        const now = controls.state;
        if (now.error !== error) {
          this.update({ floatLayerId: FloatLayer.NONE });
          this.visibility.hide();
        }
        if (now.paused !== paused) this.visibility.hideWhenIdle();
        ({ error, paused } = now);
      }),
    ];
  }

  destroy(): void {
    for (const remove of this.removals) remove();
    this.visibility.destroy();
  }

  readonly setPanelHover = (panelHover: boolean): void => {
    if (panelHover === this.state.panelHover) return;
    this.update({ panelHover });
    // A choice closes the list under the pointer, and the bar then tells what was chosen.
    if (!panelHover) this.visibility.restart();
  };

  /** Opens one layer, which closes the others. */
  readonly setFloatLayerId = (floatLayerId: number): void => {
    if (floatLayerId === this.state.floatLayerId) return;
    this.update({ floatLayerId });
    if (!this.isPointerInside) this.visibility.hide();
  };

  /** Does nothing when another layer has taken its place. */
  readonly closeLayer = (id: number): void => {
    if (this.state.floatLayerId === id) this.setFloatLayerId(FloatLayer.NONE);
  };

  /** A tap on the picture. */
  togglePanel(): void {
    if (this.state.isShown) this.visibility.hide();
    else this.wake();
  }

  /** Shows the bar for a while. */
  readonly wake = (): void => {
    this.visibility.reveal();
    this.visibility.restart();
  };

  /** Over the picture or the controls. */
  onPointerMove(): void {
    this.isPointerInside = true;
    this.wake();
  }

  onPointerLeave(): void {
    this.isPointerInside = false;
    this.visibility.hide();
  }
}
