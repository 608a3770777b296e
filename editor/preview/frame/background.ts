/** What fills the part of the frame that the film leaves free. The `apply` functions are for recipes of `draftAtom`. */

import { type PaddingAreaOptions, PaddingAreaOptionsType } from "#draft";
import { BMModelConstants, ModelUtility } from "#editor-kernel/draft";
import type { FilmClip } from "../../model/track-model.ts";
import { fromHexToRGB, rgbaToHex } from "../../shared/colours.ts";

export const BACKGROUND_COLORS = [
  "#09090B",
  "#FFFFFF",
  "#E8D7FF",
  "#3B82F6",
  "#EC4899",
  "#7DD3FC",
  "#4ADE80",
  "#FACC15",
  "#F97316",
  "#2DD4BF",
] as const;

export const backgroundTabs = ["color", "blur", "image"] as const;
export type BackgroundTab = (typeof backgroundTabs)[number];

const BACKGROUND_TAB_BY_TYPE: Partial<Record<PaddingAreaOptionsType, BackgroundTab>> = {
  [PaddingAreaOptionsType.COLOR]: "color",
  [PaddingAreaOptionsType.FRAME]: "blur",
  [PaddingAreaOptionsType.IMAGE]: "image",
};

/** A background as its menu shows it. The values of the tabs that aren't in use are kept too. */
export interface Background {
  tab: BackgroundTab;
  /** "#RRGGBB". */
  color: string;
  /** From 0 to 100. */
  blur: number;
  /** Storage key of the picture; empty for none. */
  imagePath: string;
}

export function backgroundOf({ base }: FilmClip): Background {
  const { currentType, color, currentFrameBlurOptions, image } = base.paddingAreaOptions ?? {};
  const { red = 0, green = 0, blue = 0, alpha = 1 } = color ?? {};
  const radius = currentFrameBlurOptions?.gaussianBlurRadius;
  return {
    tab: BACKGROUND_TAB_BY_TYPE[currentType ?? PaddingAreaOptionsType.FRAME] ?? "blur",
    color: color ? rgbaToHex(red * 255, green * 255, blue * 255, alpha) : BACKGROUND_COLORS[0],
    blur: radius === undefined ? 50 : Math.round((radius / LARGEST_RADIUS) * 100),
    imagePath: image?.path ?? "",
  };
}

export function applyBackgroundColor(clips: FilmClip[], color: string, opacity = 100): void {
  const { red, green, blue } = fromHexToRGB(color);
  const parts = { red: red / 255, green: green / 255, blue: blue / 255, alpha: opacity / 100 };
  apply(clips, () => ({ currentType: PaddingAreaOptionsType.COLOR, color: parts }));
}

/** @param strength from 0 to 15 */
export function applyBackgroundBlur(clips: FilmClip[], strength: number): void {
  const part = Math.min(Math.max(strength / STRONGEST_BLUR, 0), 1);
  apply(clips, () => ({
    currentType: PaddingAreaOptionsType.FRAME,
    currentFrameBlurOptions: gaussianBlur(part * LARGEST_RADIUS),
  }));
}

/** @param path the picture's storage key, under which the engine has it too */
export function applyBackgroundImage(clips: FilmClip[], path: string): void {
  apply(clips, ({ image }) => ({
    currentType: PaddingAreaOptionsType.IMAGE,
    image: { ...image, path, blurOptions: gaussianBlur(0) },
  }));
}

/** Larger pictures would fill the engine's memory without looking any better. */
export function isAbove1080p(width: number, height: number): boolean {
  return Math.max(width, height) > 1920 || Math.min(width, height) > 1080;
}

export const STRONGEST_BLUR = 15;
const LARGEST_RADIUS = ModelUtility.GAUSSIAN_BLUR_RADIUS_MAX;

function gaussianBlur(gaussianBlurRadius: number) {
  return { type: BMModelConstants.BLUR_TYPE_GAUSSIAN, gaussianBlurRadius };
}

function apply(clips: FilmClip[], change: (old: PaddingAreaOptions) => PaddingAreaOptions): void {
  for (const { base } of clips) {
    const old = base.paddingAreaOptions ?? {};
    base.paddingAreaOptions = { ...old, ...change(old) };
  }
}
