/** Ranges, speeds and transitions of the main track: how its clips follow and overlap one another. */

import type {
  BMVideoProjectModel,
  BMVideoTrackAssetModel,
  TimeRangeModel,
  TransitionParam,
  VideoTrackAssetModel,
} from "./draft.generated.js";

/** Two times (seconds) or numbers are equal when they differ by less than this. */
export const EPSILON = 0.001;

/** `speedMode` of a clip that follows its speed curve; any other value is the constant `speed`. */
export const SPEED_MODEL_CURVE = 1;

/** How much source a clip shows beyond its clip range where it overlaps its neighbours, in source seconds. */
export interface TransitionCompensation {
  compensateLeft: number;
  compensateRight: number;
  /** What the overlap asks for, whether or not the source has it. */
  expectCompensateLeft: number;
  expectCompensateRight: number;
}

export function isValidTimeRange(range: TimeRangeModel): boolean {
  const end = range.endTime ?? 0;
  return end >= 0 && end >= (range.startTime ?? 0);
}

/** Seconds for which a clip and the next one overlap. */
export function getTransitionDuration(transition: TransitionParam | undefined): number {
  return transition?.isOverlayDuration ? (transition.duration ?? 0) : 0;
}

export function getVideoTrackAssetStartSpeed(clip: VideoTrackAssetModel): number {
  return speedAt(clip, 0);
}

export function getVideoTrackAssetEndSpeed(clip: VideoTrackAssetModel): number {
  return speedAt(clip, -1);
}

function speedAt(clip: VideoTrackAssetModel, point: 0 | -1): number {
  const curve = clip.speedMode === SPEED_MODEL_CURVE ? clip.curveSpeed?.speedPoints : undefined;
  return curve?.at(point)?.y ?? clip.speed ?? 1;
}

/** A clip's half of its transition into the next clip. */
export function getTransitionCompensateDuration(clip: BMVideoTrackAssetModel): number {
  return getTransitionDuration(clip.base?.transitionParam) / 2;
}

/** The compensation of a clip that follows `previous` on the main track. */
export function getTransitionCompensation(
  clip: BMVideoTrackAssetModel,
  previous: BMVideoTrackAssetModel | undefined,
): TransitionCompensation {
  const incoming = previous ? getTransitionCompensateDuration(previous) : 0;
  const outgoing = getTransitionCompensateDuration(clip);
  const expectCompensateLeft = incoming * getVideoTrackAssetStartSpeed(clip.base ?? {});
  const expectCompensateRight = outgoing * getVideoTrackAssetEndSpeed(clip.base ?? {});

  const source = clip.base?.base;
  const start = source?.clipRange?.startTime ?? 0;
  const rest = (source?.duration ?? 0) - (source?.clipRange?.endTime ?? 0);
  return {
    compensateLeft: start < EPSILON ? 0 : Math.min(expectCompensateLeft, start),
    compensateRight: rest < 0 ? 0 : Math.min(expectCompensateRight, rest),
    expectCompensateLeft,
    expectCompensateRight,
  };
}

/**
 * Lays the clips of the main track one after the other, less the overlap of their transitions, and
 * gives the duration of the track.
 */
export function alignMainTrack(draft: BMVideoProjectModel): number {
  let time = 0;
  let previous: BMVideoTrackAssetModel | undefined;
  for (const clip of draft.trackAssets ?? []) {
    const source = clip.base?.base;
    if (!source) continue;
    const { compensateLeft, compensateRight } = getTransitionCompensation(clip, previous);
    const { startTime = 0, endTime = 0 } = source.clipRange ?? {};
    const end = time + endTime - startTime + compensateLeft + compensateRight;
    source.displayRange = { startTime: time, endTime: end };
    const overlap = getTransitionDuration(clip.base?.transitionParam);
    time = end - overlap * getVideoTrackAssetEndSpeed(clip.base ?? {});
    previous = clip;
  }
  return time;
}
