/**
 * Edits of all captions at once, as recipes for `editDraft`. There may be thousands: the new ones are put
 * together outside of the store, which would walk all of them.
 */

import { store } from "#app/store";
import type { TextInfoModel } from "#draft";
import { editProject, withDraft } from "../edits/edit.ts";
import type { AspectRatio } from "../model/aspect-ratio.ts";
import { DefaultSubtitleSetting } from "../model/default-subtitle-setting.ts";
import { looksOf, sealModel, type TextClip, type TrackModel } from "../model/track-model.ts";
import { fontListAtom, type StylePreset, stylePresetsAtom } from "../state/caption-style.ts";
import type { DraftRecipe } from "../state/history.ts";
import { aspectRatioAtom, draftAtom } from "../state/model.ts";
import { updateSubtitleTrackFromTranscript } from "../transcript/model/captions.ts";
import { type CaptionLayout, fontSizeMapper, layoutCaptions } from "./caption-layout.ts";
import { applyFontStyleToClip, withTextInfo } from "./font-style.ts";
import { captionLayoutAtom } from "./present-style.ts";

/** Milliseconds for which a dragged value waits for a newer one. */
export const STYLE_DEBOUNCE_MS = 50;

/** Gives the captions the look, size and id of a style. */
export function styleCaptions(style: StylePreset): DraftRecipe {
  const scale = scaleOf(style.font_style.font_size);
  return changeCaptions((track) =>
    inLayout(
      track.map((clip) => inStyle(clip, style)),
      { scale },
    ),
  );
}

/** The caption of a new project in the first built-in style, if there is any. */
export function inFirstStyle(caption: TextClip, aspectRatio: AspectRatio): TextClip {
  const [style] = store.get(stylePresetsAtom);
  if (!style) return caption;
  const layout: CaptionLayout = {
    lines: 1,
    scale: scaleOf(style.font_style.font_size),
    position: DefaultSubtitleSetting.defaultPositionY,
  };
  return layoutCaptions([inStyle(caption, style)], layout, aspectRatio)[0];
}

function inStyle(clip: TextClip, { id, font_style }: StylePreset): TextClip {
  const styled = applyFontStyleToClip(clip, font_style, store.get(fontListAtom));
  return { ...styled, metadata: { fontStyleId: String(id) } };
}

/** Changes the attributes that `change` gives for a caption's text. */
export function changeCaptionTexts(change: (text: TextInfoModel) => TextInfoModel): DraftRecipe {
  return changeCaptions((track) =>
    track.map((clip) => withTextInfo(clip, change(clip.base.compInfo.layerInfos[0].textInfo))),
  );
}

/** Lays the captions anew, in another size or at another place. */
export function relayCaptions(changed: Partial<CaptionLayout>): DraftRecipe {
  return changeCaptions((track) => inLayout(track, changed));
}

/** Lets the captions take turns on two lines, or puts them on one. */
export function setCaptionLines(lines: CaptionLayout["lines"]): void {
  if (!hasCaptions()) return;
  editProject((edit) =>
    updateSubtitleTrackFromTranscript(withDraft(edit, relayCaptions({ lines }))),
  );
}

/** The scale of a font size, which may lie outside of its limits. */
export function scaleOf(fontSize: number): number {
  return fontSizeMapper.map(Math.min(Math.max(fontSize, 1), 100));
}

function inLayout(track: readonly TextClip[], changed: Partial<CaptionLayout>): TextClip[] {
  const ratio = store.get(aspectRatioAtom);
  return layoutCaptions(track, { ...store.get(captionLayoutAtom), ...changed }, ratio);
}

function changeCaptions(change: (track: TextClip[]) => TextClip[]) {
  return (): TrackModel | undefined => {
    if (!hasCaptions()) return undefined;
    const draft = store.get(draftAtom);
    const looks = looksOf(draft);
    // A single caption doesn't tell how many lines there are.
    const [first, second = first] = looks.captions;
    return sealModel({
      ...draft,
      subtitle: draft.subtitle.map(change),
      // Words that are restored later look like the others.
      keptLooks: { ...looks, captions: change([first, second]) },
    });
  };
}

const hasCaptions = () => store.get(draftAtom).subtitle.some((track) => track.length > 0);
