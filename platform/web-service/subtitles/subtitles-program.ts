import { readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { BMVideoProjectModel, type Size } from "#draft";
import { workApart } from "../jobs/work-apart.ts";
import { type SubtitleFormat, writeSubtitles } from "./subtitle-file.ts";

/** A subtitle file, as it is told to the process that writes it. */
export interface SubtitleOrder {
  /** Where the encoded draft lies. */
  draft: string;
  ratio: Size;
  format: SubtitleFormat;
  /** Where the file is written to. */
  folder: string;
}

workApart<SubtitleOrder, string>(async ({ draft, ratio, format, folder }, _signal, tell) => {
  const file = writeSubtitles(BMVideoProjectModel.decode(await readFile(draft)), ratio, format);
  if (!file) return;
  await writeFile(join(folder, file.fileName), file.bytes);
  await tell(file.fileName);
});
