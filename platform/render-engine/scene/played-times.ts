import {
  type BMVideoProjectModel,
  type BMVideoTrackAssetModel,
  getTransitionCompensation,
  type TimeRangeModel,
} from "#draft";
import type { SecondsRange } from "#editor-kernel/contract";
import { otherAssets } from "./read-draft.ts";

/** Seconds that sums of times may be off by. */
const TIME_ERROR = 1e-6;

interface AssetTimes {
  /** The part of the source that is played, with what transitions show beyond the clip range. */
  source: SecondsRange;
  /** The place that the draft gives. */
  display: SecondsRange;
  played: SecondsRange;
}

/**
 * When the assets of a draft are played. Display time is played time, with two exceptions: a clip of
 * the main track is as much shorter as its speed says, and an asset that is bound to another one has
 * its display range in that one's source time.
 */
export class PlayedTimes {
  /** The last played end on the main track. */
  readonly duration: number;
  private readonly times = new Map<number, AssetTimes>();
  private readonly mainClipIds: number[];

  constructor(draft: BMVideoProjectModel) {
    const clips = timesOfMainTrack(draft.trackAssets ?? []);
    this.mainClipIds = [...clips.keys()];
    this.duration = Math.max(0, ...[...clips.values()].map(({ played }) => played.end));

    this.times = clips;
    const others = new Map(otherAssets(draft).map((asset) => [asset.base?.id ?? 0, asset]));
    const find = (id: number): AssetTimes | undefined => {
      const known = this.times.get(id);
      const asset = others.get(id);
      if (known || !asset) return known;
      const display = secondsOf(asset.base?.displayRange);
      const times = { source: secondsOf(asset.base?.clipRange), display, played: display };
      // Noted before its binding is followed, so that assets bound in a circle come to an end.
      this.times.set(id, times);
      const owner = asset.bindTrackId ? find(asset.bindTrackId) : undefined;
      if (owner) times.played = mapRange(display, owner.source, owner.played);
      return times;
    };
    for (const id of others.keys()) find(id);
  }

  of(assetId: number): AssetTimes | undefined {
    return this.times.get(assetId);
  }

  /** Id of the main-track clip played at a time, 0 for none; the later one where two overlap. */
  mainClipAt(seconds: number): number {
    const isPlayed = (id: number) => {
      const played = this.times.get(id)?.played;
      return played !== undefined && this.isShownAt(played, seconds);
    };
    return this.mainClipIds.findLast(isPlayed) ?? 0;
  }

  /** The start of a range belongs to it, its end doesn't; but the very last frame still shows what ends there. */
  isShownAt({ start, end }: SecondsRange, seconds: number): boolean {
    const isLastFrame = this.duration > 0 && Math.abs(seconds - this.duration) < TIME_ERROR;
    const time = seconds + (isLastFrame ? -TIME_ERROR : TIME_ERROR);
    return start <= time && time < end;
  }
}

function timesOfMainTrack(clips: BMVideoTrackAssetModel[]): Map<number, AssetTimes> {
  const times = new Map<number, AssetTimes>();
  /** Played time less display time. */
  let shift = 0;
  let previous: { display: SecondsRange; speed: number } | undefined;
  for (const [index, clip] of clips.entries()) {
    const display = secondsOf(clip.base?.base?.displayRange);
    if (previous) {
      const { start, end } = previous.display;
      const seen = Math.min(display.start, end) - start;
      shift += seen * (1 / previous.speed - 1);
    }
    const speed = clip.base?.speed || 1;
    const range = secondsOf(clip.base?.base?.clipRange);
    const { compensateLeft, compensateRight } = getTransitionCompensation(clip, clips[index - 1]);
    times.set(clip.base?.base?.id ?? 0, {
      source: { start: range.start - compensateLeft, end: range.end + compensateRight },
      display,
      played: {
        start: display.start + shift,
        end: display.end + shift + (display.end - display.start) * (1 / speed - 1),
      },
    });
    previous = { display, speed };
  }
  return times;
}

/** Maps a range as `from` maps onto `to`. */
export function mapRange(range: SecondsRange, from: SecondsRange, to: SecondsRange): SecondsRange {
  const ratio = (to.end - to.start) / (from.end - from.start);
  const scale = Number.isFinite(ratio) && ratio > 0 ? ratio : 1;
  const map = (seconds: number) => to.start + (seconds - from.start) * scale;
  return { start: map(range.start), end: map(range.end) };
}

function secondsOf({ startTime = 0, endTime = 0 }: TimeRangeModel = {}): SecondsRange {
  return { start: startTime, end: endTime };
}
