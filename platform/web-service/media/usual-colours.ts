import type { ProbedPicture } from "./probe.ts";

/** Brings light up to 203 candela, the white of usual films, to the colours of usual screens. */
const toUsualRange = [
  // The next ones take no odd sizes of pictures that have less colour than light.
  "format=yuv444p10le",
  // Not every film tells what all of this range have in common, by ITU-R BT.2100.
  "setparams=colorspace=bt2020nc:color_primaries=bt2020",
  "zscale=transfer=linear:npl=203",
  "format=gbrpf32le",
  "zscale=primaries=709",
  "tonemap=mobius:desat=0",
  "zscale=transfer=709:matrix=709:range=limited",
  "format=yuv444p",
];

/** How the colours of a film or a picture are coded. */
export type Colours = Pick<ProbedPicture, "colours" | "isHighRange">;

/**
 * ffmpeg's filters that scale pictures and bring them to the colours of usual screens. A film has one look
 * everywhere, since all that shows it takes them.
 * @param size such as "640:360", perhaps with flags of the filter `scale`
 * @param output how that filter writes the pictures
 */
export function usualColours(
  { colours, isHighRange }: Colours,
  size: string,
  output: string,
): string {
  if (!isHighRange) return [`scale=${size}`, `in_color_matrix=${colours}`, output].join(":");
  return [`scale=${size}`, ...toUsualRange, `scale=in_color_matrix=bt709:${output}`].join();
}

/** The same for JPEG files, which are read by BT.601 whatever the film was written by. */
export function jpegColours(picture: Colours, size: string): string {
  return usualColours(picture, size, "out_color_matrix=bt601");
}
