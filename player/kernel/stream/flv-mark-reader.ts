import type { Logger } from "#logging";
import { concatBytes, readUint24, readUint32 } from "#player/base";
import { FlvKeyDetector, SCRIPT_TAG, TAG_HEADER, TAG_SIZE, VIDEO_TAG } from "./flv-key-detector.ts";

const AUDIO_TAG = 8;
const tagTypes: ReadonlySet<number> = new Set([AUDIO_TAG, VIDEO_TAG, SCRIPT_TAG]);

/** "FLV", version 1, with sound and pictures, and the size of the tag before the first one. */
const fileHeader = Uint8Array.of(0x46, 0x4c, 0x56, 1, 5, 0, 0, 0, 9, 0, 0, 0, 0);

/** What plays at a time, in seconds, lies at a byte. */
export interface Place {
  time: number;
  position: number;
}

/** A place that was met while reading. */
interface Mark extends Place {
  kind: "key picture" | "picture" | "sound";
}

/** Reads the tags of an FLV file from any byte on. */
export class FlvMarkReader {
  private readonly tags: FlvKeyDetector;
  /** Bytes in front of the first whole tag. */
  private start: number | undefined;
  private held: Uint8Array<ArrayBuffer> = new Uint8Array(0);

  constructor(
    logger: Logger,
    /** The time stamp at which the film begins, in seconds. */
    private readonly zero: number,
  ) {
    this.tags = new FlvKeyDetector(logger);
    this.tags.readTags(fileHeader);
  }

  /** The marks that these bytes complete. Positions count from the first byte that was ever given. */
  append(bytes: Uint8Array): Mark[] {
    if (this.start !== undefined) return this.read(bytes);
    this.held = concatBytes([this.held, bytes]);
    this.start = findTag(this.held);
    return this.start === undefined ? [] : this.read(this.held.subarray(this.start));
  }

  private read(bytes: Uint8Array): Mark[] {
    const offset = (this.start ?? 0) - fileHeader.length;
    return this.tags
      .readTags(bytes)
      .filter(({ type }) => type !== SCRIPT_TAG)
      .map(({ type, timestamp, isKey, start }) => ({
        time: timestamp / 1000 - this.zero,
        position: offset + start,
        kind: type === AUDIO_TAG ? "sound" : isKey ? "key picture" : "picture",
      }));
  }
}

/** Looks at a place that a file lists: playback can only begin there with a key picture. Some writers list sounds. */
export class FlvEntryCheck {
  private readonly tags: FlvKeyDetector;
  private hasBegun = false;
  private pictures = 0;

  constructor(logger: Logger) {
    this.tags = new FlvKeyDetector(logger);
    this.tags.readTags(fileHeader);
  }

  /** Takes what lies there. Answers nothing while more of it is needed. */
  append(bytes: Uint8Array): boolean | undefined {
    if (!this.hasBegun && !beginsTag(bytes)) return false;
    this.hasBegun = true;
    for (const { type, isKey } of this.tags.readTags(bytes)) {
      if (isKey) return true;
      // The first may be the decoder's settings.
      if (type === VIDEO_TAG && ++this.pictures === 2) return false;
    }
    return undefined;
  }
}

/** Whether a tag can begin there: the last field of its header is always 0. */
function beginsTag(bytes: Uint8Array, at = 0): boolean {
  if (at + TAG_HEADER > bytes.length) return true;
  return tagTypes.has(bytes[at] ?? 0) && readUint24(bytes, at + 8) === 0;
}

/** The first byte that begins a tag: the tag's size is repeated behind it. */
function findTag(bytes: Uint8Array): number | undefined {
  for (let at = 0; at + TAG_HEADER + TAG_SIZE <= bytes.length; at++) {
    if (!beginsTag(bytes, at)) continue;
    const length = TAG_HEADER + readUint24(bytes, at + 1);
    const isWhole = at + length + TAG_SIZE <= bytes.length;
    if (isWhole && readUint32(bytes, at + length) === length) return at;
  }
  return undefined;
}
