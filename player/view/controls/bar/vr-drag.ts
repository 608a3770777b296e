import { useRef } from "react";
import { useControlBar } from "../state/control-bar.ts";

interface Point {
  clientX: number;
  clientY: number;
}

/** Turns a view in all directions: half a turn of the head for twice the player's size. */
export function useVrDrag() {
  const { deps, panel } = useControlBar();
  const from = useRef<{ x: number; y: number; xAxis: number; yAxis: number }>(undefined);
  return {
    start(point: Point | undefined) {
      const { pluginVr } = deps;
      if (!pluginVr?.active || !point) return;
      const { xAxis, yAxis } = pluginVr;
      from.current = { x: point.clientX, y: point.clientY, xAxis, yAxis };
    },
    move(event: Event, point: Point | undefined) {
      const { pluginVr } = deps;
      if (!from.current || !pluginVr || !point) return;
      if (event.cancelable) event.preventDefault();
      const { x, y, xAxis, yAxis } = from.current;
      const { width, height } = panel.state;
      pluginVr.yAxis = yAxis - ((point.clientX - x) / width) * (Math.PI / 2);
      pluginVr.xAxis = xAxis + ((point.clientY - y) / height) * (Math.PI / 2);
    },
    end() {
      from.current = undefined;
    },
  };
}
