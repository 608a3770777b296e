/** What can go wrong with a request to the media server, asked for in the query of its address. */
export interface Faults {
  /** Answers this status with an empty body. */
  status?: number;
  /** Milliseconds before the answer begins. */
  delay?: number;
  /** Sends this many bytes, then nothing more, with the connection left open. */
  stall?: number;
  /** Sends this many bytes, then breaks the connection. */
  cut?: number;
  /** Bytes a second. */
  rate?: number;
  /** 1 answers the whole file whatever range was asked for. */
  ignoreRanges?: number;
  /** Only the first so many requests to the same address meet the fault. */
  times?: number;
}

/**
 * The address of a file on the media server, with its faults. One that is met so many times has an
 * address of its own each time that this is called, and so for a test that is tried again.
 */
export function withFaults(address: string, faults: Faults): string {
  const url = new URL(address);
  if (faults.times) url.searchParams.set("run", `${Math.random()}`);
  for (const [name, value] of Object.entries(faults)) url.searchParams.set(name, String(value));
  return url.href;
}
