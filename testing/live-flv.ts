import { readFile } from "node:fs/promises";
import { setTimeout as wait } from "node:timers/promises";
import { DefaultLogger } from "../logging/index.ts";
import { concatBytes } from "../player/base/index.ts";
import { type FlvTag, FlvTagReader, FlvTagType } from "../player/pipeline/demux/flv/tag-reader.ts";
import { flvHeader, flvTag } from "../player/testing/flv-writer.ts";

/** The film is played again and again, and has been on air for a minute. */
const FILM_MS = 10_000;
const HEAD_START_MS = 60_000;
const since = Date.now() - HEAD_START_MS;

/** How often new media come. */
const PACE_MS = 40;

const edge = () => Date.now() - since;
/** Configures a decoder: the second byte is 0. */
const isHeader = ({ body }: FlvTag) => body[1] === 0;
const isKey = ({ tagType, body }: FlvTag) =>
  tagType === FlvTagType.VIDEO && (body[0] ?? 0) >> 4 === 1;
/** "onMetaData" with an empty list. */
const metadata = [2, 0, 10, ...Buffer.from("onMetaData"), 8, 0, 0, 0, 0, 0, 0, 9];

/**
 * An FLV film of ten seconds as a live stream, without length and end. `glenor_spts` in the query
 * names the key frame to begin with by its time in ms, or, below 0, how far behind the live edge; with
 * `onlyaudio` there are no pictures.
 */
export async function* liveFlv(file: string, query: URLSearchParams): AsyncGenerator<Uint8Array> {
  const all = new FlvTagReader(DefaultLogger, () => undefined).append(await readFile(file));
  const tags = all.filter(
    ({ tagType }) =>
      tagType === FlvTagType.AUDIO || (tagType === FlvTagType.VIDEO && !query.has("onlyaudio")),
  );
  const film = tags.filter((tag) => !isHeader(tag) && tag.timestamp < FILM_MS);
  const asked = Number(query.get("glenor_spts") ?? 0);
  let position = findStart(film, asked > 0 ? asked : edge() + asked);
  const timeAt = (index: number) =>
    Math.floor(index / film.length) * FILM_MS + (film[index % film.length]?.timestamp ?? 0);
  yield concatBytes([
    flvHeader,
    flvTag(FlvTagType.SCRIPT, 0, metadata),
    ...tags.filter(isHeader).map(({ tagType, body }) => flvTag(tagType, timeAt(position), body)),
  ]);
  for (;;) {
    const due: Uint8Array[] = [];
    for (; timeAt(position) <= edge(); position++) {
      const { tagType, body } = film[position % film.length] ?? { tagType: 0, body: [] };
      due.push(flvTag(tagType, timeAt(position), body));
    }
    if (due.length > 0) yield concatBytes(due);
    await wait(PACE_MS);
  }
}

/** The position of the key frame that lies nearest to a time, counted from the first showing on. */
function findStart(film: FlvTag[], time: number): number {
  const showings = Math.floor(time / FILM_MS);
  const keys = film.flatMap((tag, index) => (isKey(tag) ? [index] : []));
  if (keys.length === 0) return showings * film.length;
  const distance = (index: number) => Math.abs((film[index]?.timestamp ?? 0) - (time % FILM_MS));
  const [nearest = 0] = keys.toSorted((a, b) => distance(a) - distance(b));
  return showings * film.length + nearest;
}
