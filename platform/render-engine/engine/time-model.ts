import type { EngineTimeModel, SecondsRange } from "#editor-kernel/contract";
import { mapRange, PlayedTimes } from "../scene/played-times.ts";
import { readDraft } from "../scene/read-draft.ts";
import { Deletable } from "./engine-objects.ts";
import type { Heap } from "./heap.ts";

const NO_RANGE: SecondsRange = { start: -1, end: 0 };

/** Answers questions about the played time of the draft last given. */
export class TimeModel extends Deletable implements EngineTimeModel {
  private times = new PlayedTimes({});

  constructor(private readonly heap: Heap) {
    super();
  }

  _SetVideoProjectModelData(address: number, byteCount: number): boolean {
    this.checkAlive();
    const draft = readDraft(this.heap.read(address, byteCount));
    if (draft) this.times = new PlayedTimes(draft);
    return draft !== undefined;
  }

  _GetBindIdFromMainTrackByRealTime(seconds: number): number {
    this.checkAlive();
    return this.times.mainClipAt(seconds);
  }

  _GetDisplayRangeOfAssetByRealTimeRange(assetId: number, range: SecondsRange): SecondsRange {
    this.checkAlive();
    const times = this.times.of(assetId);
    return times ? mapRange(range, times.played, times.display) : { ...NO_RANGE };
  }

  _GetProjectDuration(): number {
    this.checkAlive();
    return this.times.duration;
  }

  _GetRealRangeOfAsset(assetId: number): SecondsRange {
    this.checkAlive();
    return { ...(this.times.of(assetId)?.played ?? NO_RANGE) };
  }
}
