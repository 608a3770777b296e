import type { BMVideoProjectModel } from "#draft";
import type { EngineTimeModel, SecondsRange } from "#editor-kernel/contract";
import { EngineHeapControl } from "./heap-control.ts";

/** Asks the engine about the played time of a draft. Its answers describe the draft last given. */
export class VideoProjectTimeModelGuru extends EngineHeapControl {
  private wasm: EngineTimeModel | undefined;

  static create(): VideoProjectTimeModelGuru {
    const guru = new VideoProjectTimeModelGuru();
    guru.wasm = new guru.module._VideoProjectTimeModelGuru();
    return guru;
  }

  setVideoProjectModel(draft: BMVideoProjectModel | undefined): boolean {
    return this.giveDraft(this.wasm, draft, "[VideoProjectTimeModelGuru][setVideoProjectModel]");
  }

  /** Id of the main-track asset played at a time, 0 for none. */
  getBindIdFromMainTrackByRealTime(seconds: number): number {
    return this.engineObject._GetBindIdFromMainTrackByRealTime(seconds);
  }

  getDisplayRangeOfAssetByRealTimeRange(assetId: number, range: SecondsRange): SecondsRange {
    return this.engineObject._GetDisplayRangeOfAssetByRealTimeRange(assetId, range);
  }

  getProjectDuration(): number {
    return this.engineObject._GetProjectDuration();
  }

  getRealRangeOfAsset(assetId: number): SecondsRange {
    return this.engineObject._GetRealRangeOfAsset(assetId);
  }

  override destroy(): void {
    super.destroy();
    this.wasm?.delete();
    this.wasm = undefined;
  }

  private get engineObject(): EngineTimeModel {
    if (!this.wasm) throw new Error("The time model is gone");
    return this.wasm;
  }
}
