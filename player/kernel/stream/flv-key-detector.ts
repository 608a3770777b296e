import type { Logger } from "#logging";

const TAG = "flv-key-detector";

/** The file header with the size of the tag before the first one, which is 0. */
const FILE_HEADER = 13;
export const TAG_HEADER = 11;
/** After a tag comes its size. */
export const TAG_SIZE = 4;
export const VIDEO_TAG = 9;
export const SCRIPT_TAG = 18;
const KEY_FRAME = 1;
const CODED_PICTURE = 1;
/** Only where the codec has a name. */
const CODED_PICTURE_WITHOUT_TIME = 3;

export interface FlvKeyFrame {
  /** ms, as the tag states it. */
  timestamp: number;
  /** Where its tag begins in these bytes; 0 when it began in earlier ones. */
  pos: number;
  /** Where it begins in the stream. */
  start: number;
}

/** What the beginning of a tag says. */
export interface FlvTagStart {
  type: number;
  /** Bytes of its data. */
  size: number;
  /** ms. */
  timestamp: number;
  /** It is a key picture. */
  isKey: boolean;
  /** Where it begins in the stream, in bytes. */
  start: number;
}

/** How far a stream has come. */
export interface FlvStreamEnd {
  /** The last one, with sound or pictures. */
  tag: FlvTagStart;
  /** Bytes since it began. */
  received: number;
}

/** Finds the key pictures of an FLV stream while it arrives: a stream can be cut before each. */
export class FlvKeyDetector {
  private readonly fileHeader = new Uint8Array(FILE_HEADER);
  private headerLength = 0;
  private isFlvStream: boolean | undefined;
  /** Bytes to pass over before the next tag, those of later calls included. */
  private skip = FILE_HEADER;
  /** The beginning of the current tag: its header, and of pictures two bytes more. */
  private readonly tag = new Uint8Array(TAG_HEADER + 2);
  private tagLength = 0;
  private tagStart = 0;
  /** The next byte of the stream. */
  private received = 0;
  /** The last tag, if it has sound or pictures. */
  private last: FlvTagStart | undefined;

  constructor(private readonly logger: Logger) {}

  /** Absent while too few bytes have come. */
  get isFlv(): boolean | undefined {
    return this.isFlvStream;
  }

  /** What a part from the middle of the stream needs in front of it. */
  get header(): Uint8Array<ArrayBuffer> | undefined {
    return this.isFlvStream ? this.fileHeader : undefined;
  }

  /** Absent in and behind script data, which servers may not repeat to those who come back. */
  get end(): FlvStreamEnd | undefined {
    const { last, received, tag } = this;
    if (!last || tag[0] === SCRIPT_TAG) return undefined;
    return { tag: last, received: received - last.start };
  }

  /** The same stream goes on from its first byte, or from another tag. Its header is known by then. */
  jump(position: number): void {
    this.received = position;
    this.skip = position === 0 ? FILE_HEADER : 0;
    this.tagLength = 0;
  }

  append(bytes: Uint8Array): FlvKeyFrame[] {
    const begin = this.received;
    return this.readTags(bytes)
      .filter(({ isKey }) => isKey)
      .map(({ timestamp, start }) => ({ timestamp, start, pos: Math.max(0, start - begin) }));
  }

  /** All tags whose beginning is complete with these bytes. */
  readTags(bytes: Uint8Array): FlvTagStart[] {
    if (this.isFlvStream === undefined) this.readFileHeader(bytes);
    if (this.isFlvStream === false) return [];
    const found: FlvTagStart[] = [];
    let offset = this.skip;
    while (offset < bytes.length) {
      if (this.tagLength === 0) this.tagStart = this.received + offset;
      this.tag[this.tagLength++] = bytes[offset++] ?? 0;
      const passed = this.passTag();
      if (!passed) continue;
      this.last = passed.tag.type === SCRIPT_TAG ? undefined : passed.tag;
      found.push(passed.tag);
      offset += passed.rest;
      this.tagLength = 0;
    }
    this.skip = offset - bytes.length;
    this.received += bytes.length;
    return found;
  }

  private readFileHeader(bytes: Uint8Array): void {
    const part = bytes.subarray(0, FILE_HEADER - this.headerLength);
    this.fileHeader.set(part, this.headerLength);
    this.headerLength += part.length;
    if (this.headerLength < FILE_HEADER) return;
    this.isFlvStream = String.fromCharCode(...this.fileHeader.subarray(0, 3)) === "FLV";
    this.logger.i(TAG, "get header: ", this.isFlvStream);
  }

  /** Once enough of the tag is there: what it is, and how many bytes are left of it. */
  private passTag(): { tag: FlvTagStart; rest: number } | undefined {
    const { tag, tagLength, tagStart: start } = this;
    const [type = 0, high = 0, middle = 0, low = 0] = tag;
    const size = (high << 16) | (middle << 8) | low;
    const needed = type === VIDEO_TAG && size >= 2 ? tag.length : TAG_HEADER;
    if (tagLength < needed) return undefined;
    const isKey =
      needed > TAG_HEADER && isKeyPicture(tag[TAG_HEADER] ?? 0, tag[TAG_HEADER + 1] ?? 0);
    return {
      tag: { type, size, timestamp: this.timestamp, isKey, start },
      rest: TAG_HEADER + size + TAG_SIZE - needed,
    };
  }

  /** The highest byte comes last; its first bit is set after 25 days on air. */
  private get timestamp(): number {
    const [, , , , high = 0, middle = 0, low = 0, highest = 0] = this.tag;
    return ((highest << 24) | (high << 16) | (middle << 8) | low) >>> 0;
  }
}

/** By the first two bytes of a video tag's data. Where the codec has a name, the first says it all. */
function isKeyPicture(first: number, second: number): boolean {
  const isNamed = first >= 0x80;
  const packetType = isNamed ? first & 15 : second;
  const isPicture =
    packetType === CODED_PICTURE || (isNamed && packetType === CODED_PICTURE_WITHOUT_TIME);
  return isPicture && ((first >> 4) & 7) === KEY_FRAME;
}
