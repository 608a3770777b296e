import type { DecodeTimespan, SecondsRange, WorkerDecodeTimeline } from "#editor-kernel/contract";
import type { MediaPlaySegment } from "../util/ranges.ts";
import { EPSILON } from "../vocabulary/tolerances.ts";

/** One span of a source, with the place it has on the timeline. */
export class AssetDecodeTimespanWrapper implements DecodeTimespan {
  constructor(private readonly data: DecodeTimespan) {}

  get assetPath(): string {
    return this.data.assetPath;
  }

  get referenceId(): string {
    return this.data.referenceId;
  }

  get assetClipRange(): SecondsRange {
    return this.data.assetClipRange;
  }

  get playRange(): SecondsRange {
    return this.data.playRange;
  }

  get isSingleImage(): boolean {
    return this.data.isSingleImage;
  }

  get onMainTrack(): boolean {
    return this.data.onMainTrack;
  }

  /** Source seconds per timeline second. */
  get averageSpeed(): number {
    const played = this.playRange.end - this.playRange.start;
    return played > EPSILON ? (this.assetClipRange.end - this.assetClipRange.start) / played : 1;
  }

  /** The span as the media pool knows it. */
  toPlaySegment(volume: number): MediaPlaySegment {
    const { start, end } = this.playRange;
    const { start: clippedStart } = this.assetClipRange;
    return { start, clippedStart, duration: end - start, volume, speed: this.averageSpeed };
  }
}

/** The spans of one track. */
export interface SingleDecodeTimelineWrapper {
  assetsDecodeTimespan: AssetDecodeTimespanWrapper[];
}

/** A timeline as the engine's worker sends it. */
export function wrapSingleDecodeTimelineWrapper({
  assetsDecodeTimespan,
}: WorkerDecodeTimeline): SingleDecodeTimelineWrapper {
  return {
    assetsDecodeTimespan: assetsDecodeTimespan.map(
      ({ data }) => new AssetDecodeTimespanWrapper(data),
    ),
  };
}
