import { z } from "zod";
import { type Language, languages } from "./language.ts";
import { frames } from "./script-films.ts";
import { spokenSentences } from "./spoken-sentences.ts";

const MOST_SCRIPTS = 20;

/** Pages send a code as any text. */
const language: z.ZodType<Language, string> = z.enum(languages);
const languageOrAuto: z.ZodType<Language | "auto", string> = z.enum(["auto", ...languages]);

export const scriptRequest = z.object({
  subject: z.string().trim().min(1),
  details: z.string().trim().min(1),
  target_audience: z.string(),
  language: languageOrAuto,
  style_id: z.string(),
  file_list: z.array(z.string()),
  duration: z.number().positive(),
  script_cnt: z.int().min(1).max(MOST_SCRIPTS),
});

export const filmRequest = z.object({
  aspect_ratio: z.string().refine((ratio) => Object.hasOwn(frames, ratio)),
  files: z.array(z.object({ file_bs_key: z.string() })).min(1),
  script_items: z
    .array(
      z.object({
        title: z.string().min(1),
        // There has to be something to say.
        script: z.string().refine((script) => spokenSentences(script).length > 0),
        language_code: language,
        description: z.string(),
      }),
    )
    .min(1),
});
