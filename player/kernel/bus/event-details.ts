import { ErrorDetails, type ErrorRecord } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import type { KernelSource } from "../source/media-desc.ts";
import { isSrcEmpty } from "../source/media-src.ts";
import type { ManifestParsedData } from "./kernel-events.ts";

// What the kernel adds to events before its callers hear of them.

/** Characters of a source that an error shows. */
const SHOWN_SOURCE = 1024;

/** What could not be read is mostly what the caller gave. */
export function describeSource(error: ErrorRecord, src: KernelSource | undefined): void {
  if (isSrcEmpty(src)) error.details = ErrorDetails.SRC_EMPTY;
  if (typeof src === "string") error.reason += `src str:${src.slice(0, SHOWN_SOURCE)}`;
  else if (src instanceof Blob) error.reason += "src: blob";
  else if (!src) error.reason += `src:${src}`;
  else error.reason += `src other:${JSON.stringify(src).slice(0, SHOWN_SOURCE)}`;
}

/** Cores only say that the levels are there. */
export function completeManifest(
  manifest: ManifestParsedData,
  { lctx, stat, config }: Pick<KernelContext, "lctx" | "stat" | "config">,
): void {
  manifest.levels = lctx.levels.map((level) => level.getKLevel());
  manifest.currentLevel = lctx.currentIdx;
  manifest.auto = lctx.abr;
  manifest.abrEnabled = config.adaptive;
  if (lctx.audioTracks.length > 0) {
    manifest.audioTrack = lctx.audioIdx;
    manifest.audioTracks = lctx.audioTracks.map(
      ({ lang, qualityLabel, qualityType, bitrate, groupId }) => ({
        lang,
        qualityLabel,
        qualityType,
        bitrate,
        groupId,
      }),
    );
  }
  if (lctx.subtitleTracks.length > 0) {
    manifest.subtitleTrack = lctx.subtitleIdx;
    manifest.subtitleTracks = lctx.subtitleTracks.map(({ lang, name, groupId }) => ({
      lang,
      name,
      groupId,
    }));
  }
  manifest.isLive = stat.isLive;
  if (stat.stereoType !== undefined) manifest.stereoType = stat.stereoType;
}
