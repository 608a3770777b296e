import { useAtomValue } from "jotai";
import { type RefObject, useLayoutEffect, useState } from "react";
import type { Size } from "#draft";
import { aspectRatioAtom } from "../state/model.ts";
import { fitMonitorSize } from "./fit-monitor-size.ts";

/** An area that is about to be folded away doesn't change the preview. */
const SMALLEST_AREA = 100;
/** Nor do small changes, such as each step of a drag. */
const SMALLEST_CHANGE = 5;

/** The preview within its area, in whole pixels. */
export interface PreviewBox extends Size {
  x: number;
  y: number;
}

/** Where the preview lies in its area, which it follows. */
export function usePreviewBox(area: RefObject<HTMLElement | null>): PreviewBox {
  const { num, den } = useAtomValue(aspectRatioAtom);
  const [box, setBox] = useState<PreviewBox>({ x: 0, y: 0, width: 0, height: 0 });

  useLayoutEffect(() => {
    const { current } = area;
    if (!current) return;
    const resize = () => {
      const { clientWidth, clientHeight } = current;
      const size = fitMonitorSize({ width: clientWidth, height: clientHeight }, { num, den });
      const x = Math.floor((clientWidth - size.width) / 2);
      const y = Math.floor((clientHeight - size.height) / 2);
      setBox({ x, y, ...size });
    };
    resize();
    let lastWidth = 0;
    let lastHeight = 0;
    const observer = new ResizeObserver(([{ contentRect }]) => {
      const { width, height } = contentRect;
      if (width <= SMALLEST_AREA || height <= SMALLEST_AREA) return;
      const change = Math.max(Math.abs(width - lastWidth), Math.abs(height - lastHeight));
      if (change < SMALLEST_CHANGE) return;
      lastWidth = width;
      lastHeight = height;
      resize();
    });
    observer.observe(current);
    return () => observer.disconnect();
  }, [area, num, den]);

  return box;
}
