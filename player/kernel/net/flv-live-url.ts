import { getQuery, setQuery } from "./query.ts";

const START = "glenor_spts";

/**
 * Tells the stream server where a live FLV stream begins: at the key frame with that time stamp in
 * ms, or, below 0, so many ms behind the live edge. An address that says so already is right.
 */
export function buildFlvLiveUrl(address: string, startMs = 0, isAudioOnly = false): string {
  const isKnown = startMs === 0 || getQuery(address, START) !== undefined;
  const started = isKnown ? address : setQuery(address, START, Math.floor(startMs));
  return isAudioOnly ? setQuery(started, "onlyaudio", "yes") : started;
}

/** The time stamp that an address asks for; 0 when it names none. */
export function startOfFlvLiveUrl(address: string): number {
  return Number.parseInt(getQuery(address, START) ?? "0", 10) || 0;
}
