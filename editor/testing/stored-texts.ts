/** What is stored of a project, as the service gives it back. */

import type { ProjectTranscription } from "#app/contract";
import type { BMVideoProjectModel } from "#draft";
import { draftPieces } from "../model/stored-draft.ts";
import { transcriptPieces } from "../transcript/model/stored-transcript.ts";

export function storedDraft(draft: BMVideoProjectModel): string {
  return btoa([...draftPieces(draft)].map((bytes) => String.fromCharCode(...bytes)).join(""));
}

export function storedTranscript(
  ...written: Parameters<typeof transcriptPieces>
): ProjectTranscription {
  const decoder = new TextDecoder();
  return JSON.parse(
    [...transcriptPieces(...written)].map((piece) => decoder.decode(piece)).join(""),
  );
}
