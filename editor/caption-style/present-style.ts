/** What the captions look like now, told by the first of them. */

import { atom } from "jotai";
import { looksOf } from "../model/track-model.ts";
import { aspectRatioAtom, draftAtom } from "../state/model.ts";
import { captionLayoutOf } from "./caption-layout.ts";

const captionsAtom = atom((get) => get(draftAtom).subtitle[0] ?? []);

/** Nothing without captions. */
export const captionTextAtom = atom(
  (get) => get(captionsAtom).at(0)?.base.compInfo.layerInfos[0].textInfo,
);

/** A cut may have left one of two lines. */
export const captionLayoutAtom = atom((get) =>
  captionLayoutOf(looksOf(get(draftAtom)).captions, get(aspectRatioAtom)),
);

/** Id of the style last applied; empty when there was none. */
export const captionStyleIdAtom = atom(
  (get) => get(captionsAtom).at(0)?.metadata?.fontStyleId ?? "",
);
