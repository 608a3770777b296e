/*
 * Puts the parts of the control bar's state together and hands them to React components through a
 * context. The parts are made in the order in which they need each other, and are ended together
 * by `destroy`.
 */
import { createContext, useContext } from "react";
import type { ControlsDeps } from "../base/deps.ts";
import { AdaptiveBtnsContext } from "./adaptive-btns-context.ts";
import { ControlsContext } from "./controls-context.ts";
import { Notices } from "./notices.ts";
import { PanelContext } from "./panel-context.ts";
import { ProgressContext } from "./progress-context.ts";

/** All state of the control bar. It lives as long as one source. */
export class ControlBar {
  readonly menus: AdaptiveBtnsContext;
  readonly controls: ControlsContext;
  readonly progress: ProgressContext;
  readonly panel: PanelContext;
  readonly notices: Notices;

  constructor(
    readonly deps: ControlsDeps,
    container: HTMLElement,
  ) {
    this.menus = new AdaptiveBtnsContext(deps);
    this.controls = new ControlsContext(deps);
    this.progress = new ProgressContext(deps.player);
    // `PanelContext` reads and subscribes to the controls, and `Notices` takes all three parts
    // before it, so these lines can't change places.
    this.panel = new PanelContext(this.controls, container);
    this.notices = new Notices(this.controls, this.progress, this.panel);
  }

  destroy(): void {
    const { menus, controls, progress, panel, notices } = this;
    for (const part of [menus, controls, progress, panel, notices]) part.destroy();
  }
}

/**
 * The default is undefined so that `useControlBar` can tell a missing provider and throw, instead
 * of working on an empty bar.
 */
export const ControlBarContext = createContext<ControlBar | undefined>(undefined);

export function useControlBar(): ControlBar {
  const bar = useContext(ControlBarContext);
  if (!bar) throw new Error("A part of the control bar stands outside of it");
  return bar;
}
