import {
  type AssetTransform,
  type BMVideoProjectModel,
  SourceType,
  type TextInfoModel,
} from "#draft";
import { buildScene } from "#platform/render-engine/drawing";

/** A caption in the time of the edited film. */
export interface Caption {
  /** In seconds. */
  start: number;
  end: number;
  text: string;
  look: TextInfoModel;
  transform: AssetTransform;
}

/** The captions of a draft in their order. Free texts are none. */
export function captionsOf(draft: BMVideoProjectModel): Caption[] {
  const { times } = buildScene(draft);
  return (draft.compTextAssets ?? [])
    .filter(({ sourceType }) => sourceType === SourceType.SOURCE_AI_GENERATE_TEXT)
    .flatMap(({ base }) => {
      const { start, end } = times.of(base?.base?.id ?? 0)?.played ?? { start: 0, end: 0 };
      const look = base?.compInfo?.layerInfos?.[0]?.textInfo ?? {};
      const transform = base?.propertyKeyFrames?.[0]?.assetTransform ?? {};
      // An empty line would end the caption in most formats, and some have no control characters.
      const lines = (look.text ?? "")
        .split(/\r?\n/)
        .map((line) => line.replace(/\p{Cc}/gu, " ").trim())
        .filter(Boolean);
      const caption = { start: Math.max(0, start), end, text: lines.join("\n"), look, transform };
      return lines.length > 0 && end > start ? [caption] : [];
    })
    .sort((a, b) => a.start - b.start);
}

/** One subtitle for the lines of each page: the first stays until the second ends. */
export function joinPages(captions: readonly Caption[]): Caption[] {
  const pages: Caption[] = [];
  for (const caption of captions) {
    const page = pages.at(-1);
    if (page && caption.end <= page.end) page.text += `\n${caption.text}`;
    else pages.push({ ...caption });
  }
  return pages;
}
