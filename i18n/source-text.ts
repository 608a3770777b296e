type Texts = typeof import("./texts/ai-tools.json") &
  typeof import("./texts/assets.json") &
  typeof import("./texts/campaigns.json") &
  typeof import("./texts/captions.json") &
  typeof import("./texts/common.json") &
  typeof import("./texts/creation.json") &
  typeof import("./texts/editor.json") &
  typeof import("./texts/home.json") &
  typeof import("./texts/layout.json") &
  typeof import("./texts/long-to-short.json") &
  typeof import("./texts/media.json") &
  typeof import("./texts/process.json") &
  typeof import("./texts/results.json") &
  typeof import("./texts/script-to-video.json") &
  typeof import("./texts/service.json") &
  typeof import("./texts/sign-in.json") &
  typeof import("./texts/wait-list.json");

/** What screens show: a text of `texts/`, as it is written in English, or its key. */
export type SourceText = Exclude<keyof Texts, "default">;
