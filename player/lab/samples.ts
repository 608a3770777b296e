/** Served by the development server, unless the page's address names another. */
export const samples = [
  "film.mp4",
  "film.ts",
  "film.flv",
  "tone.m4a",
  "tone.mp3",
  "film-hevc.mp4",
  "film-hevc-10bit.mp4",
  "hls-levels/index.m3u8",
  "hls-keys/index.m3u8",
  // Goes on the air now.
  `live/since=${Date.now()}/hls-levels/index.m3u8`,
  "see-through.flv",
  "see-through-small.flv",
];

export function sampleAddress(name: string): string {
  const base = new URLSearchParams(location.search).get("media") ?? "/test-media/";
  return new URL(name, new URL(base, location.href)).href;
}
