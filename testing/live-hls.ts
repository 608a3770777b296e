/** What a live playlist is told by its address. Times are ms after `since`, which is since 1970. */
interface LiveOptions {
  since: number;
  /** Nothing new comes from then on. */
  freeze?: number;
  /** The programme is over. */
  end?: number;
  /** 1 for playlists that don't tell the dates of their fragments. */
  undated?: number;
  /** Seconds that a playlist lists, 8 if absent. */
  listed?: number;
  /** By so much the list of "sound.m3u8" is behind the others, or ahead of them if below 0. */
  soundLag?: number;
}

/** Seconds of the programme that exist when it goes on air. */
const HEAD_START_SEC = 6;

interface LiveFragment {
  sn: number;
  start: number;
  duration: number;
  file: string;
  /** The film begins anew. */
  isFirst: boolean;
}

/** "live/since=1,end=2/hls-ts/" leads to a playlist on air. Its relative addresses do so too. */
export function liveFolder(name: string, options: Partial<LiveOptions> = {}): string {
  const list = Object.entries({ since: Date.now(), ...options }).map((entry) => entry.join("="));
  return `live/${list.join(",")}/${name}`;
}

/** The file that such a path means, and how it is on air. */
export function parseLivePath(path: string): { file: string; live?: LiveOptions } {
  const [, list = "", file = path] = /^live\/([^/]*)\/(.*)$/.exec(path) ?? [];
  if (!list) return { file };
  const values = new Map(list.split(",").map((entry) => entry.split("=", 2) as [string, string]));
  const numberOf = (name: string) => (values.has(name) ? Number(values.get(name)) : undefined);
  const [freeze, end, undated, listed] = ["freeze", "end", "undated", "listed"].map(numberOf);
  const soundLag = file.endsWith("/sound.m3u8") ? numberOf("soundLag") : undefined;
  return { file, live: { since: numberOf("since") ?? 0, freeze, end, undated, listed, soundLag } };
}

/**
 * Makes of a complete playlist what viewers of a live one see at this time: the film is played again
 * and again. `startTime` in the query asks for the fragments from that time on, in ms since 1970, and
 * `seqID` for those after that number. `end` there ends the programme, as in the address; `now` tells when
 * the playlist was asked for, however late the server gets to it.
 */
export function liveWindow(
  playlist: string,
  {
    since,
    freeze = Number.POSITIVE_INFINITY,
    end: plannedEnd = Number.POSITIVE_INFINITY,
    undated,
    listed: length = 8,
    soundLag = 0,
  }: LiveOptions,
  query: URLSearchParams,
): string {
  const now = Number(query.get("now") ?? Date.now());
  const end = Number(query.get("end") ?? plannedEnd);
  const edge = HEAD_START_SEC + (Math.min(now - since, freeze, end) - soundLag) / 1000;
  const onAir = [...fragmentsUntil(playlist, edge)];
  const dateOf = ({ start }: LiveFragment) => since + 1000 * (start - HEAD_START_SEC);
  const [from, after] = [query.get("startTime"), query.get("seqID")];
  const wanted = onAir.filter((fragment) => {
    if (after) return fragment.sn > Number(after);
    if (from) return dateOf(fragment) + 1000 * fragment.duration > Number(from);
    return fragment.start >= edge - length;
  });
  const [first] = wanted;
  const listed = wanted.filter(({ start }) => start < (first?.start ?? 0) + length);
  const earlier = onAir.filter(({ sn, isFirst }) => isFirst && sn > 0 && sn < (first?.sn ?? 0));
  return [
    "#EXTM3U",
    "#EXT-X-VERSION:3",
    `#EXT-X-TARGETDURATION:${/TARGETDURATION:(\d+)/.exec(playlist)?.[1]}`,
    `#EXT-X-MEDIA-SEQUENCE:${first?.sn ?? onAir.length}`,
    `#EXT-X-DISCONTINUITY-SEQUENCE:${earlier.length}`,
    ...(/#EXT-X-MAP:.*/.exec(playlist) ?? []),
    ...listed.flatMap((fragment) => [
      ...(fragment.isFirst && fragment.sn > 0 ? ["#EXT-X-DISCONTINUITY"] : []),
      ...(undated ? [] : [`#EXT-X-PROGRAM-DATE-TIME:${new Date(dateOf(fragment)).toISOString()}`]),
      `#EXTINF:${fragment.duration},`,
      fragment.file,
    ]),
    ...(now - since >= end && listed.at(-1) === onAir.at(-1) ? ["#EXT-X-ENDLIST"] : []),
    "",
  ].join("\n");
}

function* fragmentsUntil(playlist: string, edge: number): Generator<LiveFragment> {
  const film = [...playlist.matchAll(/#EXTINF:([\d.]+),.*\n([^#\n].*)/g)];
  let start = 0;
  for (let sn = 0; film.length > 0; sn++) {
    const [, length, file = ""] = film[sn % film.length] ?? [];
    const duration = Number(length);
    if (start + duration > edge) return;
    yield { sn, start, duration, file, isFirst: sn % film.length === 0 };
    start += duration;
  }
}
