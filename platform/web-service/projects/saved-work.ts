import { setImmediate as breathe } from "node:timers/promises";
import { z } from "zod";
import type { ProjectTranscription } from "#app/contract";
import { WordState, WordType } from "#app/contract";
import { BMVideoProjectModel, cutDraft } from "#draft";
import { malformed } from "../operations/handler.ts";
import { readBase64 } from "../records/read-base64.ts";

const span = { begin_time: z.number(), end_time: z.number() };

const segment = z.looseObject({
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
});

const transcription = z.looseObject({
  version: z.number(),
  model_type: z.string(),
  segments: z.array(z.unknown()),
  brolls: z.string().optional(),
  max_words_length: z.number().optional(),
});

/** Segments that are checked at once. */
const PIECE = 100;

/**
 * Refuses a text that is no encoded draft, so that the last good one stays. Of a long one it reads part after
 * part: requests want to be answered in between.
 */
export async function checkDraft(base64: string): Promise<string> {
  try {
    const bytes = await readBase64(base64);
    if (bytes.length === 0) throw new Error("It is empty");
    for (const piece of cutDraft(bytes)) {
      const fault = BMVideoProjectModel.verify(BMVideoProjectModel.decode(piece));
      if (fault) throw new Error(fault);
      await breathe();
    }
    return base64;
  } catch {
    throw malformed("bm_draft");
  }
}

/** Refuses a text that is no encoded transcript, read as a draft is. */
export async function readTranscription(base64: string): Promise<ProjectTranscription> {
  try {
    const read = transcription.parse(JSON.parse((await readBase64(base64)).toString()));
    const segments: ProjectTranscription["segments"] = [];
    for (let from = 0; from < read.segments.length; from += PIECE) {
      await breathe();
      segments.push(...z.array(segment).parse(read.segments.slice(from, from + PIECE)));
    }
    return { ...read, segments };
  } catch {
    throw malformed("transcription");
  }
}
