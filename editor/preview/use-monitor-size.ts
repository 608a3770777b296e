import { useAtomValue } from "jotai";
import { type RefObject, useLayoutEffect, useState } from "react";
import type { Size } from "#draft";
import { aspectRatioAtom } from "../state/model.ts";
import { fitMonitorSize } from "./fit-monitor-size.ts";

/** An area that is about to be folded away doesn't change the preview. */
const SMALLEST_AREA = 100;
/** Nor do small changes, such as each step of a drag. */
const SMALLEST_CHANGE = 5;

/** Size of the preview in its area, which it follows. */
export function useMonitorSize(area: RefObject<HTMLElement | null>): Size {
  const { num, den } = useAtomValue(aspectRatioAtom);
  const [size, setSize] = useState<Size>({ width: 0, height: 0 });

  useLayoutEffect(() => {
    const { current } = area;
    if (!current) return;
    const resize = () => {
      const { clientWidth: width, clientHeight: height } = current;
      setSize(fitMonitorSize({ width, height }, { num, den }));
    };
    resize();
    let [lastWidth, lastHeight] = [0, 0];
    const observer = new ResizeObserver(([{ contentRect }]) => {
      const { width, height } = contentRect;
      if (width <= SMALLEST_AREA || height <= SMALLEST_AREA) return;
      const change = Math.max(Math.abs(width - lastWidth), Math.abs(height - lastHeight));
      if (change < SMALLEST_CHANGE) return;
      [lastWidth, lastHeight] = [width, height];
      resize();
    });
    observer.observe(current);
    return () => observer.disconnect();
  }, [area, num, den]);

  return size;
}
