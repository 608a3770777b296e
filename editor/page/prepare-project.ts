/** A stored project as the editor opens it. */

import type { ProjectRecord } from "#app/contract";
import { type BMVideoProjectModel, webAddress } from "#draft";
import { getAspect } from "../model/aspect-ratio.ts";
import { draft2TrackModel } from "../model/draft-conversion.ts";
import { decodeDraft } from "../model/stored-draft.ts";
import type { EditorModel } from "../state/model.ts";
import type { ProjectMeta } from "../state/project.ts";
import { firstEdit } from "../transcript/model/first-edit.ts";
import { readTranscription } from "../transcript/model/stored-transcript.ts";
import type { TranscriptSegment } from "../transcript/model/transcript.ts";
import { isCJK } from "../transcript/model/words.ts";

export interface PreparedProject {
  model: EditorModel;
  meta: ProjectMeta;
  transcript: TranscriptSegment[];
}

/** Throws when the saved edit or the transcript can't be read. */
export function preprocessProjectData(record: ProjectRecord): PreparedProject {
  const { transcription, media_info, risk_result } = record;
  const transcript = transcription ? readTranscription(transcription) : [];
  const meta: ProjectMeta = {
    ...media_info,
    project_id: record.project_id,
    file_url: record.medium_url ?? record.video_url ?? "",
    version: transcription?.version ?? 0,
    model_type: transcription?.model_type ?? "",
    risk_result,
  };
  const maximumWords = transcription?.max_words_length || defaultWordsPerLine(transcript);
  return { model: { ...readEdit(record, meta, transcript), maximumWords }, meta, transcript };
}

function readEdit(record: ProjectRecord, meta: ProjectMeta, transcript: TranscriptSegment[]) {
  const { width = 16, height = 9, duration = 0, file_url: url } = meta;
  const ratioOfFilm = getAspect(width, height);
  // Until the first save there is none: it follows from film and transcript.
  if (!record.bm_draft) {
    const draft = firstEdit({ url, width, height, duration }, transcript);
    return { draft, aspectRatio: ratioOfFilm };
  }
  const draft = decodeDraft(record.bm_draft);
  const { num, den } = draft.aspectRatio ?? {};
  return {
    draft: draft2TrackModel(withPresentOrigin(draft, record), { urls: [] }),
    aspectRatio: num && den ? { num, den } : ratioOfFilm,
  };
}

/** The parts of a draft whose media have addresses. */
const mediaLists = ["trackAssets", "subTrackAssets", "stickerAssets", "audioAssets"] as const;

/**
 * A draft outlives the place where its service ran: what came from there is now where the film is. The film
 * itself tells the old origin, as its path stays.
 */
function withPresentOrigin(
  draft: BMVideoProjectModel,
  { medium_url, video_url }: ProjectRecord,
): BMVideoProjectModel {
  const film = [medium_url, video_url].flatMap((address = "") => webAddress(address) ?? []);
  const addresses = mediaLists.flatMap((list) => draft[list] ?? []).map(({ path = "" }) => path);
  const before = addresses
    .map(webAddress)
    .find((address) => film.some(({ pathname }) => pathname === address?.pathname));
  const [present] = film;
  if (!before || !present || before.origin === present.origin) return draft;

  const moved = { ...draft };
  for (const list of mediaLists) {
    moved[list] = draft[list]?.map((asset) => {
      const address = webAddress(asset.path ?? "");
      if (address?.origin !== before.origin) return asset;
      return { ...asset, path: present.origin + address.href.slice(before.origin.length) };
    });
  }
  return moved;
}

/** Characters without blanks between them take more room than words. */
function defaultWordsPerLine(transcript: readonly TranscriptSegment[]): number {
  return detectTranscriptLanguage(transcript) === "zh" ? 13 : 32;
}

/** "zh" when most of the words are written in characters; other languages aren't told apart. */
function detectTranscriptLanguage(transcript: readonly TranscriptSegment[]): "zh" | undefined {
  const texts = transcript.flatMap(({ words }) => words.flatMap(({ text }) => text.trim() || []));
  return texts.filter(isCJK).length * 2 > texts.length ? "zh" : undefined;
}
