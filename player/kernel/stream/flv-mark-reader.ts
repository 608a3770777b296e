import type { Logger } from "#logging";
import { concatBytes, readUint24 } from "#player/base";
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
  /** Playback can begin there. */
  isEntry: boolean;
}

/** Reads the tags of an FLV file from any byte on. */
export class FlvMarkReader {
  private readonly tags: FlvKeyDetector;
  /** Bytes in front of the first tag, as far as they were looked at. */
  private start = 0;
  /** What may begin with it; nothing once it is found. */
  private held: Uint8Array | undefined = new Uint8Array(0);

  constructor(
    logger: Logger,
    /** The time stamp at which the film begins, in seconds. */
    private readonly zero: number,
    /** While none have come, playback can begin with any sound. */
    private hasPictures: boolean,
  ) {
    this.tags = new FlvKeyDetector(logger);
    this.tags.readTags(fileHeader);
  }

  /** The marks that these bytes complete. Positions count from the first byte that was ever given. */
  append(bytes: Uint8Array): Mark[] {
    if (!this.held) return this.read(bytes);
    const held = concatBytes([this.held, bytes]);
    const { at, isTag } = findTag(held);
    const rest = held.subarray(at);
    this.start += at;
    this.held = isTag ? undefined : rest;
    return isTag ? this.read(rest) : [];
  }

  private read(bytes: Uint8Array): Mark[] {
    const offset = this.start - fileHeader.length;
    const tags = this.tags.readTags(bytes);
    this.hasPictures ||= tags.some(({ type }) => type === VIDEO_TAG);
    return tags
      .filter(({ type }) => type !== SCRIPT_TAG)
      .map(({ timestamp, isKey, start }) => ({
        time: timestamp / 1000 - this.zero,
        position: offset + start,
        isEntry: isKey || !this.hasPictures,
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

/**
 * The first byte that begins a tag, behind which comes another one; or the first that may do so, while too few bytes
 * are there. The size between two tags isn't asked: some writers get it wrong.
 */
function findTag(bytes: Uint8Array): { at: number; isTag: boolean } {
  let at = 0;
  let possible: number | undefined;
  for (; at + TAG_HEADER <= bytes.length; at++) {
    if (!beginsTag(bytes, at)) continue;
    const next = at + TAG_HEADER + readUint24(bytes, at + 1) + TAG_SIZE;
    if (next + TAG_HEADER > bytes.length) possible ??= at;
    else if (beginsTag(bytes, next)) return { at, isTag: true };
  }
  return { at: possible ?? at, isTag: false };
}
