import { Mp4BoxReader } from "#player/pipeline";

type Movie = ReturnType<typeof Mp4BoxReader.moov>;
type Track = Movie["trak"][number];
type Fragment = ReturnType<typeof Mp4BoxReader.moof>;

/** The most that the head of a box takes. */
const HEAD_SIZE = 16;

/**
 * How long an MP4 or MOV file lasts, in seconds, whether the browser can play it or not. Time that passes before it
 * begins isn't counted. Rejects for a file without pictures.
 */
export async function readFilmLength(file: Blob): Promise<number> {
  const { movie, fragments } = await readHeaders(file);
  const pictures = movie?.trak.filter((track) => isOf(track, "vide")) ?? [];
  if (!movie || pictures.length === 0) throw new Error("The file shows no pictures");
  // A film that was cut without encoding may be heard for seconds before its first picture.
  const sounds = movie.trak.filter((track) => isOf(track, "soun"));
  return Math.max(...[...pictures, ...sounds].map((track) => lengthOf(track, movie, fragments)));
}

const isOf = ({ mdia }: Track, kind: "vide" | "soun") => mdia?.hdlr?.type === kind;

function lengthOf(track: Track, movie: Movie, fragments: Fragment[]): number {
  const { timescale = 0, duration = 0 } = track.mdia?.mdhd ?? {};
  const added = fragments.map((fragment) => lengthOfFragment(fragment, track, movie));
  return added.reduce((sum, length) => sum + length, duration) / timescale;
}

/** Reads what lies between the media data. */
async function readHeaders(file: Blob) {
  const bytesOf = async (start: number, length: number) =>
    new Uint8Array(await file.slice(start, start + length).arrayBuffer());
  let movie: Movie | undefined;
  const fragments: Fragment[] = [];
  for (let at = 0; at < file.size; ) {
    const head = Mp4BoxReader.readBox(await bytesOf(at, HEAD_SIZE));
    // The last box may go on to the end of the file without saying how long it is.
    if (!head || head.size < head.headSize) break;
    const readWhole = async () => ({
      ...head,
      data: await bytesOf(at + head.headSize, head.size - head.headSize),
    });
    if (head.name === "moov") movie = Mp4BoxReader.moov(await readWhole());
    if (head.name === "moof") fragments.push(Mp4BoxReader.moof(await readWhole()));
    const isWhole = movie?.mvex.length === 0;
    if (isWhole) break;
    at += head.size;
  }
  return { movie, fragments };
}

/** In the units of the track. */
function lengthOfFragment({ traf }: Fragment, { tkhd }: Track, { mvex }: Movie): number {
  const id = tkhd?.trackId ?? 0;
  const usual = mvex[0]?.trex.get(id)?.defaultSampleDuration ?? 0;
  let length = 0;
  for (const { tfhd, trun } of traf) {
    if (tfhd?.trackID !== id) continue;
    for (const { sampleCount, sampleDuration } of trun) {
      const isTold = sampleDuration.length > 0;
      length += isTold
        ? sampleDuration.reduce((sum, duration) => sum + duration, 0)
        : sampleCount * (tfhd.defaultSampleDuration || usual);
    }
  }
  return length;
}
