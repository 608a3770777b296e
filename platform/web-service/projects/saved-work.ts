import { z } from "zod";
import type { ProjectTranscription } from "#app/contract";
import { WordState, WordType } from "#app/contract";
import { BMVideoProjectModel } from "#draft";
import { malformed } from "../operations/arguments.ts";

const span = { begin_time: z.number(), end_time: z.number() };

const transcription: z.ZodType<ProjectTranscription> = z.looseObject({
  version: z.number(),
  model_type: z.string(),
  segments: z.array(
    z.looseObject({
      ...span,
      words: z.array(
        z.looseObject({
          ...span,
          text: z.string(),
          punctuation: z.string().optional(),
          state: z.enum(WordState).optional(),
          word_type: z.enum(WordType).optional(),
        }),
      ),
    }),
  ),
  brolls: z.string().optional(),
  max_words_length: z.number().optional(),
});

/** Refuses a text that is no encoded draft, so that the last good one stays. */
export function checkDraft(base64: string): string {
  try {
    const fault = BMVideoProjectModel.verify(BMVideoProjectModel.decode(readBase64(base64)));
    if (fault) throw new Error(fault);
    return base64;
  } catch {
    throw malformed("bm_draft");
  }
}

/** Refuses a text that is no encoded transcript. */
export function readTranscription(base64: string): ProjectTranscription {
  try {
    return transcription.parse(JSON.parse(readBase64(base64).toString("utf8")));
  } catch {
    throw malformed("transcription");
  }
}

function readBase64(text: string): Buffer {
  const bytes = Buffer.from(text, "base64");
  // Buffer passes over characters that don't belong there.
  if (bytes.length === 0 || bytes.toString("base64") !== text) throw new Error("It is no Base64");
  return bytes;
}
