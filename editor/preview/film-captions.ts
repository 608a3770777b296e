import type { Size } from "#draft";
import { captionLayoutOf } from "../caption-style/caption-layout.ts";
import { withTextInfo } from "../caption-style/font-style.ts";
import type { AspectRatio } from "../model/aspect-ratio.ts";
import type { Edit } from "../model/edit.ts";
import { looksOf, type TextClip, type TrackModel } from "../model/track-model.ts";
import { layOutPages } from "../transcript/model/caption-pages.ts";
import { layoutTextClip } from "./fence/text-layout.ts";

/** Pixels of the page. Lines break alike in a preview of any size. */
const SHORTER_SIDE = 540;

/** The draft with its captions as the film shows them, for the preview and for the service. */
export function withFilmCaptions(edit: Edit, aspectRatio: AspectRatio): TrackModel {
  const { captions } = looksOf(edit.draft);
  const [look] = captions;
  const hasPages = captionLayoutOf(captions, aspectRatio).lines === 2;
  if (!look || !hasPages || edit.transcript.length === 0) return edit.draft;
  const { num, den } = aspectRatio;
  const pixel = SHORTER_SIDE / Math.min(num, den);
  const frame = { width: num * pixel, height: den * pixel };
  const texts = textsLike(look, frame);
  return layOutPages(edit, (text) => {
    const lines = texts.get(text) ?? layoutTextClip(withTextInfo(look, { text }), frame).lines;
    texts.set(text, lines);
    return lines;
  });
}

/** The lines of each text in the last look: there may be thousands, of which an edit changes few. */
let known = { look: "", texts: new Map<string, readonly string[]>() };

function textsLike({ base }: TextClip, frame: Size) {
  const { text: _, ...textInfo } = base.compInfo.layerInfos[0].textInfo;
  const { scaleX } = base.propertyKeyFrames[0].assetTransform;
  // With each font that comes, texts may be measured anew.
  const look = JSON.stringify([textInfo, scaleX, frame, document.fonts.size]);
  if (known.look !== look) known = { look, texts: new Map() };
  return known.texts;
}
