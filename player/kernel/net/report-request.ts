import { buildErrorCode, CoreType, ErrorDetails, KEvents, RetryType } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import type { Level } from "../source/level.ts";
import { buildDownloadReport, type DownloadStatus } from "./download-report.ts";
import type { LoaderContext, LoaderStats } from "./request.ts";

type Bus = Pick<KernelContext, "evt">;

/** Tells how a request, or one attempt of it, has ended. */
export function reportDownload(
  { evt }: Bus,
  status: DownloadStatus,
  request: LoaderContext,
  stats: LoaderStats,
  { qualityType, codec }: Partial<Pick<Level, "qualityType" | "codec">> = {},
): void {
  evt.emit(KEvents.DOWNLOAD, buildDownloadReport(status, request, stats, qualityType, codec));
}

/** Tells that a request is tried once more, and why; nothing for the first attempt. */
export function reportRetry({ evt }: Bus, stats: LoaderStats, prefix = ""): void {
  const { retry, errMessage, code } = stats;
  if (retry === 0) return;
  evt.emit(KEvents.RETRY, {
    type: RetryType.LOADER,
    core: CoreType.mse,
    message: prefix + errMessage,
    code: buildErrorCode(ErrorDetails.LOAD_ERROR, errMessage, code),
  });
}
