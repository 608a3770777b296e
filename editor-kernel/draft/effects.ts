import type { TimeRangeModel, VideoEffectModel, VideoTrackAssetModel } from "#draft";
import { logger } from "../util/log.ts";
import { EPSILON } from "../vocabulary/tolerances.ts";
import { deepCopy } from "./deep-copy.ts";

const TAG = "EditSceneVideoProjectBuilder";

export interface ClipEffects {
  /** At the clip's start. */
  inEffect?: VideoEffectModel;
  /** At the clip's end. */
  outEffect?: VideoEffectModel;
  /** Over a part of what the other two leave. */
  composeEffect?: VideoEffectModel;
}

/**
 * Places effects in the source time of a clip that shows this range of its source. They are cut to the
 * room that is left, and dropped when there is none. True when any was placed.
 */
export function placeEffects(
  clip: VideoTrackAssetModel,
  range: TimeRangeModel,
  effects: ClipEffects,
): boolean {
  const { inEffect, outEffect, composeEffect } = effects;
  let { startTime: start = 0, endTime: end = 0 } = range;
  let placed = false;

  /** Whether an effect has room; the log tells what became of it. */
  const fits = (effect: VideoEffectModel, length: number, kind: string, room: unknown) => {
    const text = `effect: ${effect.resID} ${effect.name}`;
    const fit = length > EPSILON;
    if (fit) logger.d(TAG, `addMainTrackAssetEffects add ${kind}: ${room}`, text);
    else logger.w(TAG, `addMainTrackAssetEffects discard ${kind}: ${room}`, text);
    placed ||= fit;
    return fit;
  };

  if (inEffect) {
    const length = Math.min(end - start, displayLength(inEffect));
    if (fits(inEffect, length, "inEffectDuration", length)) {
      clip.inEffect = effectAt(inEffect, start, start + length);
      start += length;
    }
  }
  if (outEffect) {
    const length = Math.min(end - start, displayLength(outEffect));
    if (fits(outEffect, length, "outEffectDuration", length)) {
      clip.outEffect = effectAt(outEffect, end - length, end);
      end -= length;
    }
  }
  if (composeEffect) {
    const from = Math.max(start, composeEffect.base?.displayRange?.startTime ?? 0);
    const to = Math.min(end, composeEffect.base?.displayRange?.endTime ?? 0);
    if (fits(composeEffect, to - from, "composeEffect", `[${from}, ${to})`)) {
      const effect = effectAt(composeEffect, from, to);
      effect.base.clipRange = { startTime: from, endTime: to };
      clip.composeEffect = effect;
    }
  }
  return placed;
}

function displayLength({ base }: VideoEffectModel): number {
  return (base?.displayRange?.endTime ?? 0) - (base?.displayRange?.startTime ?? 0);
}

function effectAt(effect: VideoEffectModel, startTime: number, endTime: number) {
  const copy = deepCopy(effect);
  return { ...copy, base: { ...copy.base, displayRange: { startTime, endTime } } };
}
