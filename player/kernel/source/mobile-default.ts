import { type BrowserInfo, CodecType } from "#player/base";
import type { Level } from "./level.ts";

/** Pictures whose shorter side is larger cost a phone more than they show. */
const LOW_SIDE = 720;
const MIN_ANDROID_FOR_HIGH = 10;

/** Size and pixel ratio of iPhone screens. */
const lowScreens = ["320_480_1", "320_480_2", "320_568_2", "414_736_3", "375_667_2"];
const highScreens = [
  "375_812_3",
  "414_896_2",
  "414_896_3",
  "390_844_3",
  "428_926_3",
  "393_852_3",
  "430_932_3",
];

interface PhoneScreen {
  width: number;
  height: number;
  pixelRatio: number;
}

/**
 * The level that a phone starts HEVC with: just above or just below 720 lines, by its age. Nothing
 * where the source's own choice holds.
 */
export function chooseMobileDefault(
  levels: readonly Level[],
  browser: Pick<BrowserInfo, "mobile" | "android" | "iphone" | "platformVersion">,
  screen: PhoneScreen,
): number | undefined {
  if (!browser.mobile || levels.length < 2 || levels[0]?.vCodecType !== CodecType.hevc)
    return undefined;
  const sides = levels.map(({ width, height }) => Math.min(width ?? 0, height ?? 0));
  const above = sides.filter((side) => side > LOW_SIDE);
  const below = sides.filter((side) => side > 0 && side <= LOW_SIDE);
  if (above.length === 0 || below.length === 0) return undefined;
  const high = sides.lastIndexOf(Math.min(...above));
  const low = sides.lastIndexOf(Math.max(...below));
  if (browser.android)
    return Number.parseInt(browser.platformVersion, 10) >= MIN_ANDROID_FOR_HIGH ? high : low;
  if (!browser.iphone) return undefined;
  return hasHighScreen(screen) ? high : low;
}

function hasHighScreen({ width, height, pixelRatio }: PhoneScreen): boolean {
  const key = `${width}_${height}_${pixelRatio}`;
  if (lowScreens.includes(key)) return false;
  return highScreens.includes(key) || width > 400 || pixelRatio > 2;
}
