import { trackModel2Draft } from "../model/draft-conversion.ts";
import { encodeDraft } from "../model/stored-draft.ts";
import { convertRelativePathToExternal } from "../preview/engine/stored-files.ts";
import { withFilmCaptions } from "../preview/film-captions.ts";
import type { HistoryStep } from "../state/history.ts";
import { serializeTranscriptToBase64 } from "../transcript/model/stored-transcript.ts";

/** An edit with what the service keeps of its project's speech recognition. */
export interface UnsentEdit extends HistoryStep {
  version: number;
  model_type: string;
}

/** The edit as the service takes it. A long one takes a while, in which the page goes on. */
export async function encodeEdit(edit: UnsentEdit) {
  const { draft, aspectRatio, transcript = [], maximumWords, version, model_type } = edit;
  const film = withFilmCaptions({ draft, transcript }, aspectRatio);
  const details = { version, model_type, max_words_length: maximumWords };
  return {
    bm_draft: await encodeDraft(
      trackModel2Draft(film, aspectRatio, [convertRelativePathToExternal]),
    ),
    transcription:
      transcript.length > 0 ? await serializeTranscriptToBase64(transcript, details) : undefined,
  };
}
