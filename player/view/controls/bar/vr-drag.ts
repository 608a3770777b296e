/*
 * Listens on the element for mouse and touch. A press notes the pointer and both angles in `from`,
 * moves set the angles of the VR plugin from that note, and a release or leaving the element
 * clears it.
 */
import { type RefObject, useEffect } from "react";
import { IS_MOBILE } from "../../base/platform.ts";
import type { Point } from "../base/pointer-fraction.ts";
import { useControlBar } from "../state/control-bar.ts";

/** Turns a view in all directions: a quarter of a turn for the whole width of the player. */
export function useVrDrag(area: RefObject<HTMLElement | null>): void {
  const { deps, panel } = useControlBar();
  const { pluginVr } = deps;

  useEffect(() => {
    const element = area.current;
    if (!pluginVr || !element) return;
    let from: { x: number; y: number; xAxis: number; yAxis: number } | undefined;
    const start = (point: Point | undefined) => {
      const { active, xAxis, yAxis } = pluginVr;
      // While the view is inactive `from` stays unset, so `move` returns before `preventDefault`
      // and the page scrolls as usual.
      if (active && point) from = { x: point.clientX, y: point.clientY, xAxis, yAxis };
    };
    const move = (event: Event, point: Point | undefined) => {
      if (!from || !point) return;
      event.preventDefault();
      const { width, height } = panel.state;
      // Reckoned from the start of the drag, not from the last move, so steps don't add up: 450 of
      // 900 pixels rightwards takes π/4 off the starting angle.
      pluginVr.yAxis = from.yAxis - ((point.clientX - from.x) / width) * (Math.PI / 2);
      pluginVr.xAxis = from.xAxis + ((point.clientY - from.y) / height) * (Math.PI / 2);
    };
    const end = () => {
      from = undefined;
    };
    const listening = new AbortController();
    const { signal } = listening;
    // Not through React, whose touch listeners can't keep the page from scrolling.
    const touch = { signal, passive: false };
    element.addEventListener("mousedown", start, { signal });
    element.addEventListener("touchstart", (event) => start(event.changedTouches[0]), touch);
    element.addEventListener("mousemove", (event) => !IS_MOBILE && move(event, event), { signal });
    element.addEventListener("touchmove", (event) => move(event, event.changedTouches[0]), touch);
    for (const event of ["mouseup", "mouseleave", "touchend"])
      element.addEventListener(event, end, { signal });
    // One abort removes the listeners of this run, before the next run adds its own.
    return () => listening.abort();
  }, [area, pluginVr, panel]);
}
