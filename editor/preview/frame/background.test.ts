import { expect, test } from "vitest";
import { PaddingAreaOptionsType } from "#draft";
import { newMainClip } from "../../model/new-clips.ts";
import type { FilmClip } from "../../model/track-model.ts";
import {
  applyBackgroundBlur,
  applyBackgroundColor,
  applyBackgroundImage,
  backgroundOf,
} from "./background.ts";

const film = () => newMainClip({ url: "https://host/a.mp4", width: 16, height: 9, duration: 1 });

test("every clip gets the background, and its menu reads it back", () => {
  const clips = [film(), film()];
  const read = (change: (clips: FilmClip[]) => void) => {
    change(clips);
    const [first, second] = clips.map(({ base }) => base.paddingAreaOptions);
    expect(second).toEqual(first);
    return backgroundOf(clips[0]);
  };
  expect(read((all) => applyBackgroundColor(all, "#3B82F6"))).toMatchObject({
    tab: "color",
    color: "#3B82F6",
  });
  expect(clips[0].base.paddingAreaOptions?.color).toEqual({
    red: 59 / 255,
    green: 130 / 255,
    blue: 246 / 255,
    alpha: 1,
  });
  expect(read((all) => applyBackgroundImage(all, "a/b.png"))).toMatchObject({
    tab: "image",
    imagePath: "a/b.png",
  });
  // The values of the other tabs wait for their return.
  expect(read((all) => applyBackgroundBlur(all, 4.5))).toEqual({
    tab: "blur",
    color: "#3B82F6",
    blur: 30,
    imagePath: "a/b.png",
  });
  expect(read((all) => applyBackgroundBlur(all, 99)).blur).toBe(100);
});

test("a pattern is shown as blur", () => {
  const clip = film();
  clip.base.paddingAreaOptions = { currentType: PaddingAreaOptionsType.PATTERN };
  expect(backgroundOf(clip)).toEqual({ tab: "blur", color: "#09090B", blur: 50, imagePath: "" });
});
