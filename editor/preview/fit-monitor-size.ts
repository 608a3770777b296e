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

  let nearest: Size | undefined;
  let leastDistance = Number.POSITIVE_INFINITY;
  for (const wider of NEIGHBOURS) {
    for (const higher of NEIGHBOURS) {
      const width = Math.round(exact.width + wider);
      const height = Math.round(exact.height + higher);
      const distance = (width - exact.width) ** 2 + (height - exact.height) ** 2;
      const keepsRatio = Math.abs(width / height - ratio) <= RATIO_TOLERANCE;
      // Of two that are equally near, the wider one comes later.
      if (!keepsRatio || distance > leastDistance) continue;
      nearest = { width, height };
      leastDistance = distance;
    }
  }
  if (nearest && nearest.width > 0) return nearest;
  return { width: Math.round(exact.width), height: Math.round(exact.height) };
}
