/** What forms offer and the limits they keep. */

import type { SourceText } from "#i18n";

export const PROJECT_NAME_MAX_LEN = 50;

/** Largest video for AI captions, in bytes; one of exactly this size is refused. */
export const MaxVideoFileSize = 1024 ** 3;
/** Longest video for AI captions, in seconds; one of exactly this length is refused. */
export const MaxVideoFileDuration = 30 * 60;

const square = { value: "1:1", iconName: "lumora_common_system_proportion_fullscreen" } as const;
const landscape = { value: "16:9", iconName: "lumora_common_system_proportion_169" } as const;
const portrait = { value: "9:16", iconName: "lumora_common_system_proportion_916" } as const;

/** Of pictures that the AI tools make. */
export const ImageProportionOptions = [square, landscape, portrait] as const;
/** Of videos made from a script. */
export const ProportionOptions = [portrait, landscape, square] as const;

/** Lengths of videos made from a script, in seconds. */
export const DurationPreset = { SHORT: "15", MEDIUM: "30", LONG: "60" } as const;

/** Languages spoken in a video. */
export const LanguageOptions = [
  { value: "auto", label: "Auto" },
  { value: "en", label: "English" },
  { value: "zh", label: "Chinese" },
  { value: "pt", label: "Portuguese" },
  { value: "es", label: "Spanish" },
  { value: "fr", label: "French" },
  { value: "de", label: "German" },
  { value: "ja", label: "Japanese" },
  { value: "ko", label: "Korean" },
] as const;

/**
 * What an asset card says about a review result above 0. An odd one is about the whole video,
 * which isn't shown any more.
 */
export function parseRiskResult(result: number): SourceText {
  return result % 2 === 1
    ? "The content did not pass the review"
    : "Part of the content did not pass the review";
}
