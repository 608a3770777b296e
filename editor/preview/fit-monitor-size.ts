import type { Size } from "#draft";
import type { AspectRatio } from "../model/aspect-ratio.ts";

/** Room around the preview, for both sides together. */
const MONITOR_MARGIN = 24;
const RATIO_TOLERANCE = 0.001;
const DEFAULT_SIZE: Size = { width: 800, height: 600 };
const NEIGHBOURS = [-1, 0, 1];

/** The largest preview of a ratio that fits the monitor area, in whole pixels that keep the ratio. */
export function fitMonitorSize(area: Size | null, { num, den }: AspectRatio): Size {
  const ratio = num / den;
  if (!area || !Number.isFinite(ratio)) return DEFAULT_SIZE;
  const isHeightLimited = area.width / area.height > ratio;
  const exact = isHeightLimited
    ? { width: (area.height - MONITOR_MARGIN) * ratio, height: area.height - MONITOR_MARGIN }
    : { width: area.width - MONITOR_MARGIN, height: (area.width - MONITOR_MARGIN) / ratio };

  const distance = ({ width, height }: Size) =>
    (width - exact.width) ** 2 + (height - exact.height) ** 2;
  const candidates = NEIGHBOURS.flatMap((wider) =>
    NEIGHBOURS.map((higher) => ({
      width: Math.round(exact.width + wider),
      height: Math.round(exact.height + higher),
    })),
  ).filter(({ width, height }) => Math.abs(width / height - ratio) <= RATIO_TOLERANCE);
  // Of two that are equally near, the wider one stands later.
  const [nearest] = candidates.reverse().sort((a, b) => distance(a) - distance(b));
  return nearest?.width > 0
    ? nearest
    : { width: Math.round(exact.width), height: Math.round(exact.height) };
}
