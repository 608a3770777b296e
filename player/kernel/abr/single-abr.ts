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

/** Chooses the level of sources that come as one stream, or that the element plays by itself. */
export declare class SingleAbr extends AbstractDestroyable {
  constructor(context: KernelContext);
  currentLevel: number;
  nextLevel: number;
  /** Answers the index of the level to start with. */
  init(): number;
  onAbrLevelsUpdated(): void;
  onLoaderChunk(byteLength: number): void;
  onDownload(report: DownloadReport): void;
  onLevelLoad(index: number): void;
  onKeyFrame(timestampMs: number): SwitchOrder | undefined;
  getRequestUrl(index: number, startTimeMs: number): string;
}
