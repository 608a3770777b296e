import { AbstractDestroyable } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import type { DownloadReport } from "../stats/download-report.ts";

/** The stream goes on with another level. */
export interface SwitchOrder {
  url: string;
  level: number;
  auto: boolean;
  prevLevel: number;
}

/**
 * Stands for the choice of a level for sources that come as one stream, or that the element plays by
 * itself: until that is here, the source's own default is taken.
 */
export class SingleAbr extends AbstractDestroyable {
  currentLevel = 0;
  nextLevel = 0;

  constructor(private readonly context: KernelContext) {
    super();
    context.lctx.abr = context.isAbrAvailable;
  }

  /** Answers the index of the level to start with. */
  init(): number {
    this.currentLevel = this.context.lctx.default;
    return this.currentLevel;
  }

  onAbrLevelsUpdated(): void {}

  onLevelLoad(_index: number): void {}

  onLoaderChunk(_byteLength: number): void {}

  onDownload(_report: DownloadReport): void {}

  onKeyFrame(_timestamp: number): SwitchOrder | undefined {
    return undefined;
  }
}
