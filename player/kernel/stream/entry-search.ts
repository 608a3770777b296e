import type { FlvMarkReader, Place } from "./flv-mark-reader.ts";

/** Seconds that may be loaded in front of the wanted one: to look for a nearer entry takes longer. */
const NEAR_SEC = 10;
/** Stretches of a file that are as short are read through. */
const NEAR_BYTES = 256 * 1024;
/** A look begins earlier by so much, since playback has to begin with a key picture. */
const LEAD_SEC = 2;
/** Guesses that miss by far don't know how the bitrate changes: from then on they also go by halves. */
const STEADY_LOOKS = 3;
/** More isn't looked at. */
const MAX_LOOKS = 12;
const MAX_BYTES = 24 * 1024 * 1024;

/** The entry is found, or there is none near enough, or the file has to be read from another byte on. */
export type SearchStep = { entry: Place | undefined } | { position: number };

/**
 * Looks for the last entry in front of a time, in an FLV file that doesn't list its entries: reads a little where
 * it should be, and guesses better by what it meets there.
 */
export class EntrySearch {
  private reader: FlvMarkReader;
  private looks = 0;
  private lead = LEAD_SEC;
  /** Where this look began. */
  private position = 0;
  private landing: Place | undefined;
  /** Bytes since the film was last seen to go on. */
  private read = 0;

  constructor(
    private readonly createReader: () => FlvMarkReader,
    private readonly sec: number,
    /** The last entry in front of the time that is known. */
    private low: Place,
    /** No such entry lies at or behind it. Its time is infinite where nobody knows the file's length. */
    private high: Place,
  ) {
    this.reader = createReader();
  }

  next(): SearchStep {
    const { low, high, sec } = this;
    const aim = Math.min(sec, high.time) - this.lead;
    const distance = high.position - low.position;
    const isNear = sec - low.time <= NEAR_SEC || distance <= NEAR_BYTES || aim <= low.time;
    if (isNear) return { entry: low };
    if (this.looks === MAX_LOOKS || this.read >= MAX_BYTES)
      return { entry: distance <= MAX_BYTES ? low : undefined };

    const isEndKnown = high.time < Number.POSITIVE_INFINITY;
    const guess = isEndKnown ? (aim - low.time) / (high.time - low.time) : 0.5;
    // Where key pictures are rare, looks come nearer to the last one step by step.
    const isSteady = this.looks < STEADY_LOOKS || this.lead > LEAD_SEC;
    const share = isSteady ? guess : (guess + 0.5) / 2;
    this.looks++;
    this.position = Math.floor(low.position + share * distance);
    this.landing = undefined;
    this.reader = this.createReader();
    return { position: this.position };
  }

  /** Takes what was read. Answers nothing while more of it is needed. */
  append(bytes: Uint8Array): SearchStep | undefined {
    this.read += bytes.length;
    for (const { time, position, isEntry } of this.reader.append(bytes)) {
      const place = { time, position: this.position + position };
      this.landing ??= place;
      // Where nothing was written, all looks like tags without a time.
      if (time >= this.landing.time) this.read = 0;
      if (time > this.sec || place.position >= this.high.position) return this.end();
      if (!isEntry) continue;
      this.low = place;
      return this.next();
    }
    return this.read < MAX_BYTES ? undefined : this.next();
  }

  /** There is no entry between the byte where this look began and the wanted time. */
  end(): SearchStep {
    const { landing, high, position, sec } = this;
    if (landing && landing.time <= sec) this.lead *= 2;
    this.high = landing ?? { time: high.time, position };
    return this.next();
  }
}
