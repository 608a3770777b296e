/** Reads a source forwards, and remembers how far it is. */
interface ForwardReader {
  /** In source seconds. */
  readonly time: number;
  stop(): void;
}

interface Wanted<Source> {
  /** The asset that is seen or heard. */
  id: string;
  source: Source;
  /** In source seconds. */
  time: number;
}

/** To read on over a longer gap takes more time than to seek. */
const LONGEST_GAP = 3;
/** Sums of times may be off by this. */
const TIME_ERROR = 1e-4;

/**
 * The readers of all assets that are seen or heard at a time. Where a source was cut, its reader goes on
 * with the next clip.
 */
export class ForwardReaders<Source extends object, Reader extends ForwardReader> {
  readonly #open: (source: Source, time: number) => Reader;
  #held = new Map<string, { source: string; reader: Reader }>();

  constructor(open: (source: Source, time: number) => Reader) {
    this.#open = open;
  }

  /** Answers a reader for each asset, in their order, and stops all others. */
  take(wanted: Wanted<Source>[]): Reader[] {
    const free = this.#held;
    this.#held = new Map();
    for (const { id } of wanted) {
      const held = free.get(id);
      if (held) this.#held.set(id, held);
      free.delete(id);
    }
    const readers = wanted.map(({ id, source, time }) => {
      const held = this.#held.get(id) ?? takeOver(free, JSON.stringify(source), time);
      const reader = held?.reader ?? this.#open(source, time);
      this.#held.set(id, held ?? { source: JSON.stringify(source), reader });
      return reader;
    });
    for (const { reader } of free.values()) reader.stop();
    return readers;
  }

  stop(): void {
    this.take([]);
  }
}

/** Takes a reader of the same source that comes by this time soon. */
function takeOver<Reader extends ForwardReader>(
  free: Map<string, { source: string; reader: Reader }>,
  source: string,
  time: number,
) {
  for (const [id, held] of free) {
    const gap = time - held.reader.time;
    if (held.source !== source || gap < -TIME_ERROR || gap > LONGEST_GAP) continue;
    free.delete(id);
    return held;
  }
  return undefined;
}
