import { mediaAddress } from "#testing/browser";

/** A playlist without a file. Its addresses have to be absolute. */
export const inlined = (...lines: string[]) =>
  `data:application/vnd.apple.mpegurl,${encodeURIComponent(["#EXTM3U", ...lines].join("\r\n"))}`;

/** Pictures under so many fragments of sound, of two seconds each. */
export function withSoundApart(pictures: string, count: number): string {
  const fragments = Array.from({ length: count }, (_, sn) => [
    "#EXTINF:2,",
    mediaAddress(`hls-levels/sound${sn}.ts`),
  ]);
  const sound = inlined("#EXT-X-TARGETDURATION:2", ...fragments.flat(), "#EXT-X-ENDLIST");
  return inlined(
    `#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="a",NAME="a",DEFAULT=YES,URI="${sound}"`,
    '#EXT-X-STREAM-INF:BANDWIDTH=300000,AUDIO="a"',
    pictures,
  );
}
