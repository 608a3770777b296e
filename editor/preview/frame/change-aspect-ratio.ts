import { relayCaptions } from "../../caption-style/caption-edits.ts";
import { areLinesTooClose, captionLayoutOf } from "../../caption-style/caption-layout.ts";
import type { AspectRatio } from "../../model/aspect-ratio.ts";
import { looksOf } from "../../model/track-model.ts";
import { isStylePanelOpenAtom } from "../../state/caption-style.ts";
import { editInOneStep } from "../../state/history.ts";
import { aspectRatioAtom, draftAtom } from "../../state/model.ts";

/**
 * Gives the frame another shape. The captions are laid anew for it where the user sees to their look, and
 * where their two lines would lie over each other; else they stay at the same height.
 */
export function changeAspectRatio(ratio: AspectRatio): void {
  editInOneStep((get, set) => {
    const { captions } = looksOf(get(draftAtom));
    const layout = captionLayoutOf(captions, get(aspectRatioAtom));
    set(aspectRatioAtom, ratio);
    if (get(isStylePanelOpenAtom) || areLinesTooClose(captions, ratio))
      set(draftAtom, relayCaptions(layout));
  });
}
