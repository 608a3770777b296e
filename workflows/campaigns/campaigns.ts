import { CONTENT_URL } from "#app";
import type { CampaignExample, CampaignExamples, TextToVideoRequest } from "#app/contract";
import type { SourceText } from "#i18n";

const content = (name: string) => `${CONTENT_URL}events/${name}`;

/** What tells one campaign from another. */
export interface Campaign {
  /** Begins the keys of its texts: "event.cny.desc". */
  name: "cny" | "valentine";
  title: SourceText;
  PAGE_KEY: string;
  source: TextToVideoRequest["source"];
  examples: keyof CampaignExamples;
  generateEvent: string;
  downloadEvent: string;
  /** Of the grids of examples. */
  columns: string;
  background: string;
  /** In the lower corners of the page. */
  corners?: readonly [left: string, right: string];
  /** Behind the view of a film that is being made, or could not be. */
  processingPicture: string;
  failedPicture: string;
  /** A picture that moves, or the address of an animation's data. */
  loadingPicture?: string;
  loadingAnimationUrl?: string;
}

export const springFestival: Campaign = {
  name: "cny",
  title: "Spring Festival",
  PAGE_KEY: "CNY_PAGE",
  source: "CNY",
  examples: "spring_festival",
  generateEvent: "CNY_GENERATE",
  downloadEvent: "CNY_DOWNLOAD",
  columns: "grid-cols-3",
  background: content("cny-background.svg"),
  corners: [content("cny-bottom-left.svg"), content("cny-bottom-right.svg")],
  processingPicture: content("cny-content.svg"),
  failedPicture: content("cny-content.svg"),
  loadingPicture: content("cny-loading.svg"),
};

const valentineLoadingAnimationUrl = content("valentine-loading.json");

export const valentinesDay: Campaign = {
  name: "valentine",
  title: "Valentine",
  PAGE_KEY: "VD_PAGE",
  source: "VALENTINE",
  examples: "valentine",
  generateEvent: "VD_GENERATE",
  downloadEvent: "VD_DOWNLOAD",
  columns: "grid-cols-4",
  background: content("valentine-background.svg"),
  processingPicture: content("valentine-content.svg"),
  failedPicture: content("christmas-result.svg"),
  loadingAnimationUrl: valentineLoadingAnimationUrl,
};

/** Languages that have pictures of their own. */
const drawnLanguages = ["en", "zh", "pt-BR"];
export const languagePicture = (name: string, language: string) =>
  content(`${name}-${drawnLanguages.includes(language) ? language : "en"}.svg`);

/** An example in the language of the page; English where it has none. */
export function readExample(example: CampaignExample, language: string) {
  return {
    prompt: example[`prompt_${language}`] || example.prompt_en || "",
    thumbnail: example[`thumbnail_url_${language}`] || example.thumbnail_url_en || "",
    film: example[`result_url_${language}`] || example.result_url_en || "",
  };
}
export type ShownExample = ReturnType<typeof readExample>;
