/** A stored project as the editor opens it. */

import type { ProjectRecord } from "#app/contract";
import { type BMVideoProjectModel, webAddress } from "#draft";
import { captionLayoutOf } from "../caption-style/caption-layout.ts";
import { type AspectRatio, getAspect } from "../model/aspect-ratio.ts";
import { draft2TrackModel } from "../model/draft-conversion.ts";
import { newMainClip } from "../model/new-clips.ts";
import { decodeDraft } from "../model/stored-draft.ts";
import { looksOf, type TextClip } from "../model/track-model.ts";
import type { EditorModel } from "../state/model.ts";
import type { ProjectMeta } from "../state/project.ts";
import { plainCaption, updateSubtitleTrackFromTranscript } from "../transcript/model/captions.ts";
import { firstEdit } from "../transcript/model/first-edit.ts";
import { readTranscription } from "../transcript/model/stored-transcript.ts";
import type { TranscriptSegment } from "../transcript/model/transcript.ts";
import { isCJK } from "../transcript/model/words.ts";

type CaptionStyler = (caption: TextClip, aspectRatio: AspectRatio) => TextClip;

interface PreparedProject {
  model: EditorModel;
  meta: ProjectMeta;
  transcript: TranscriptSegment[];
}

/**
 * `styleCaption` gives the caption of a new project its look. Throws when the saved edit or the transcript
 * can't be read.
 */
export function preprocessProjectData(
  record: ProjectRecord,
  styleCaption: CaptionStyler = (caption) => caption,
): PreparedProject {
  const { transcription, media_info, risk_result, is_medium_pending } = record;
  const transcript = transcription ? readTranscription(transcription) : [];
  const meta: ProjectMeta = {
    ...media_info,
    project_id: record.project_id,
    file_url: record.medium_url ?? record.video_url ?? "",
    version: transcription?.version ?? 0,
    model_type: transcription?.model_type ?? "",
    risk_result,
    is_medium_pending,
  };
  const maximumWords = transcription?.max_words_length || defaultWordsPerLine(transcript);
  return {
    model: { ...readEdit(record, meta, transcript, styleCaption), maximumWords },
    meta,
    transcript,
  };
}

function readEdit(
  record: ProjectRecord,
  meta: ProjectMeta,
  transcript: TranscriptSegment[],
  styleCaption: CaptionStyler,
) {
  const { width = 16, height = 9, duration = 0, file_url: url } = meta;
  const film = { url, width, height, duration };
  const ratioOfFilm = getAspect(width, height);
  const caption = styleCaption(plainCaption(), ratioOfFilm);
  // Until the first save there is none: it follows from film and transcript.
  if (!record.bm_draft)
    return { draft: firstEdit(film, transcript, caption), aspectRatio: ratioOfFilm };

  const stored = decodeDraft(record.bm_draft);
  const { num, den } = stored.aspectRatio ?? {};
  const aspectRatio = num && den ? { num, den } : ratioOfFilm;
  const draft = {
    keptLooks: { film: newMainClip(film), captions: [caption] },
    ...draft2TrackModel(withPresentOrigin(stored, record), { urls: [] }),
  };
  // Stored are those of the film: with two lines per page, its first pages may have a single one.
  const captions = looksOf({ ...draft, subtitle: [linesOfPage(draft.subtitle[0] ?? [])] }).captions;
  const hasPages = captionLayoutOf(captions, aspectRatio).lines === 2;
  if (!hasPages || transcript.length === 0) return { draft, aspectRatio };
  const edit = { draft: { ...draft, subtitle: [captions] }, transcript };
  return { draft: updateSubtitleTrackFromTranscript(edit).draft, aspectRatio };
}

/** The first caption, and the first one that lies at another height, if any does. */
function linesOfPage(captions: readonly TextClip[]): TextClip[] {
  const heightOf = ({ base }: TextClip) => base.propertyKeyFrames[0].assetTransform.positionY;
  const [first] = captions;
  const second = captions.find((caption) => heightOf(caption) !== heightOf(first));
  return second ? [first, second] : captions.slice(0, 2);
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
  const kept = draft.keptLooks?.film;
  const assets: { path?: string }[] = mediaLists.flatMap((list) => draft[list] ?? []);
  if (kept) assets.push(kept);
  const before = assets
    .map(({ path = "" }) => webAddress(path))
    .find((address) => film.some(({ pathname }) => pathname === address?.pathname));
  const [present] = film;
  if (!before || !present || before.origin === present.origin) return draft;

  const move = <Asset extends { path?: string }>(asset: Asset): Asset => {
    const address = webAddress(asset.path ?? "");
    if (address?.origin !== before.origin) return asset;
    return { ...asset, path: present.origin + address.href.slice(before.origin.length) };
  };
  const moved = { ...draft };
  for (const list of mediaLists) moved[list] = draft[list]?.map(move);
  if (kept) moved.keptLooks = { ...draft.keptLooks, film: move(kept) };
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
