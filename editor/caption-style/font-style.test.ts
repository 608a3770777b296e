import { expect, test } from "vitest";
import type { FontStyleRecord } from "#app/contract";
import { draft2TrackModel, trackModel2Draft } from "../model/draft-conversion.ts";
import { decodeDraft } from "../model/stored-draft.ts";
import { EmptyModel } from "../model/track-model.ts";
import { storedDraft } from "../testing/stored-texts.ts";
import { plainCaption } from "../transcript/model/captions.ts";
import { fontSizeMapper } from "./caption-layout.ts";
import { applyFontStyleToClip, fontStyleFromClip } from "./font-style.ts";

const font = { id: "7", name: "Title", url: "", path: "fonts/title.ttf", language: "en" };
const plain: FontStyleRecord = {
  id: 0,
  font_size: fontSizeMapper.unmap(5.8),
  font_path: font.path,
  thickness: false,
  italic: false,
  underline: false,
  text_color: 0x102030,
  text_color_alpha: 90,
  align_type: 2,
  letter_space: 0,
  line_space: 0,
  stroke: [],
  shadow_intensity: 0,
  shadow_color: 0,
  shadow_alpha: 100,
  shadow_shift: { x: 0, y: 0 },
};
const rich: FontStyleRecord = {
  ...plain,
  thickness: true,
  italic: true,
  underline: true,
  letter_space: 1.5,
  line_space: 20,
  stroke: [{ color: 0xff0000, width: 10 }],
  shadow_intensity: 12,
  shadow_color: 0x00ff00,
  shadow_alpha: 50,
  shadow_shift: { x: 3, y: -2 },
  auto_wrap: { had_adjust_max_width: true, doc_width: 320 },
};

test("a style is the same again after it was given to a text and saved", () => {
  let caption = plainCaption();
  // The second takes nothing over from the first.
  for (const style of [rich, plain]) {
    caption = applyFontStyleToClip(caption, style, [font]);
    const saved = trackModel2Draft({ ...EmptyModel, subtitle: [[caption]] });
    const { subtitle } = draft2TrackModel(decodeDraft(storedDraft(saved)), { urls: [] });
    expect(fontStyleFromClip(subtitle[0][0], fontSizeMapper, [font])).toEqual(style);
  }
});
