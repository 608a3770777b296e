import { TaskErrorCode } from "#app/contract";
import { PaddingAreaOptionsType } from "#draft";
import type { Scene } from "#platform/render-engine/drawing";
import { JobFailure } from "../jobs/job.ts";
import { fontFileOf } from "../materials/fonts.ts";
import { readSourceFile, type SourceFile } from "./source-facts.ts";

/**
 * The path of the file that an address of the draft means (of a light copy, the original), or nothing
 * when this job may not have it.
 */
export type FileOf = (address: string) => string | undefined | Promise<string | undefined>;

/** What a draft shows and plays, by its addresses. A film isn't made with a part of it missing. */
export async function readSources(
  { mainTrack, subTracks, stickers, sounds }: Scene,
  fileOf: FileOf,
  signal: AbortSignal,
): Promise<Map<string, SourceFile>> {
  const backgrounds = mainTrack.flatMap(({ padding }) =>
    padding?.currentType === PaddingAreaOptionsType.IMAGE ? (padding.image?.path ?? []) : [],
  );
  const assets = [...mainTrack, ...subTracks, ...stickers, ...sounds];
  const files = new Map<string, SourceFile>();
  for (const address of new Set([...assets.map(({ address }) => address), ...backgrounds])) {
    const path = address && (await fileOf(address));
    if (!path) throw new JobFailure(TaskErrorCode.MEDIA_UNREADABLE, `There is no file ${address}`);
    files.set(address, await readSourceFile(path, signal));
  }
  return files;
}

/** The files of the fonts that its texts name. A text without a known one has the engine's own face. */
export function readFonts({ texts }: Scene): Record<string, string> {
  const ids = new Set(texts.map(({ text }) => text.fontId ?? ""));
  return Object.fromEntries(
    [...ids].flatMap((id) => {
      const path = fontFileOf(id);
      return path ? [[id, path]] : [];
    }),
  );
}
