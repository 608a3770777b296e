import type { FilmColours } from "./film-colours.ts";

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

/** Mixes the same colours out of the red, green and blue of usual screens, as far as these can show them. */
const toUsualPrimaries = (primaries: string) => [
  "format=gbrp",
  // Browsers count them in light by this curve, whatever the film tells.
  `setparams=range=pc:colorspace=gbr:color_primaries=${primaries}:color_trc=iec61966-2-1`,
  "zscale=primaries=709",
];

/**
 * ffmpeg's filters that scale pictures and bring them to the colours of usual screens. A film has one look
 * everywhere, since all that shows it takes them.
 * @param size such as "640:360", perhaps with flags of the filter `scale`
 * @param output how that filter writes the pictures
 */
export function usualColours(
  { colours, primaries, isHighRange }: FilmColours,
  size: string,
  output: string,
): string {
  if (isHighRange) {
    return [`scale=${size}`, ...toUsualRange, `scale=in_color_matrix=bt709:${output}`].join();
  }
  const scale = `scale=${size}:in_color_matrix=${colours}`;
  if (!primaries) return `${scale}:${output}`;
  return [scale, ...toUsualPrimaries(primaries), `scale=${output}`].join();
}

/** The same for JPEG files, which are read by BT.601 whatever the film was written by. */
export function jpegColours(picture: FilmColours, size: string): string {
  return usualColours(picture, size, "out_color_matrix=bt601");
}

/** The same for films, which tell all of it: browsers heed no description that has gaps. */
export function filmColours(picture: FilmColours, size: string): string {
  const flags = "flags=bicubic+accurate_rnd+full_chroma_int";
  const output = `${flags}:out_color_matrix=bt709:out_range=tv`;
  const told = "setparams=colorspace=bt709:color_primaries=bt709:color_trc=bt709";
  return `${usualColours(picture, `${size}:${flags}`, output)},${told}`;
}
