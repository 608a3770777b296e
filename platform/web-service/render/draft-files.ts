import { TaskErrorCode } from "#app/contract";
import { PaddingAreaOptionsType } from "#draft";
import type { Scene } from "#platform/render-engine/drawing";
import { JobFailure } from "../jobs/job.ts";
import { fontFileOf } from "../materials/stock/fonts.ts";
import type { FilmFile } from "../media/open-film.ts";
import { type Probed, probe } from "../media/probe.ts";

/**
 * The path of the file that an address of the draft means (of a light copy, the original), or nothing
 * when this job may not have it.
 */
export type FileOf = (address: string) => string | undefined | Promise<string | undefined>;

/** A file that a film is made of. */
export interface SourceFile extends FilmFile, Pick<Probed, "duration" | "picture" | "channels"> {}

/** Looks into the file that an address means; answers nothing for one that can't be read. */
export async function findSource(
  address: string,
  fileOf: FileOf,
  signal: AbortSignal,
): Promise<SourceFile | undefined> {
  const path = address && (await fileOf(address));
  const probed = path ? await probe(path, signal).catch(() => undefined) : undefined;
  return path && probed ? { path, ...probed } : undefined;
}

/**
 * What a draft shows and plays, by its addresses. A film isn't made with a part of it missing.
 * @param sourceOf answers what `findSource` does
 */
export async function readSources(
  { mainTrack, subTracks, stickers, sounds }: Scene,
  sourceOf: (address: string) => Promise<SourceFile | undefined>,
): Promise<Map<string, SourceFile>> {
  const backgrounds = mainTrack.flatMap(({ padding }) =>
    padding?.currentType === PaddingAreaOptionsType.IMAGE ? (padding.image?.path ?? []) : [],
  );
  const assets = [...mainTrack, ...subTracks, ...stickers, ...sounds];
  const files = new Map<string, SourceFile>();
  for (const address of new Set([...assets.map(({ address }) => address), ...backgrounds])) {
    const source = await sourceOf(address);
    if (!source) {
      throw new JobFailure(TaskErrorCode.MEDIA_UNREADABLE, `"${address}" can't be read`);
    }
    files.set(address, source);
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
