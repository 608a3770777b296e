import type { Logger } from "#logging";
import { ChunkQueue, readAscii, readUint24 } from "#player/base";

const TAG = "flv-tag-dump";
/** With the size of the tag before the first one. */
const FILE_HEADER_SIZE = 13;
const TAG_HEADER_SIZE = 11;
const PREVIOUS_TAG_SIZE = 4;

export const FlvTagType = { AUDIO: 8, VIDEO: 9, SCRIPT: 18 } as const;

export interface FlvTag {
  /** An `FlvTagType`. */
  tagType: number;
  /** Milliseconds. */
  timestamp: number;
  /** A view of received data, where the tag lies in one piece. */
  body: Uint8Array;
}

/** What the file header says. */
interface FlvTrackInfo {
  hasVideo: boolean;
  hasAudio: boolean;
}

interface TagHeader {
  tagType: number;
  dataSize: number;
  timestamp: number;
}

/** Cuts an FLV stream, which comes in pieces of any size, into its tags. */
export class FlvTagReader {
  private readonly queue = new ChunkQueue();
  private readonly knownTypes: ReadonlySet<number> = new Set(Object.values(FlvTagType));
  private isHeaderRead = false;
  /** Of the tag whose body comes next. */
  private tag: TagHeader | undefined;
  /** Known once a file header was read. */
  trackInfo: FlvTrackInfo | undefined;

  constructor(
    private readonly logger: Logger,
    private readonly onWrongHead: () => void,
  ) {}

  /** Answers the tags that the bytes complete. */
  append(bytes: Uint8Array): FlvTag[] {
    const { queue } = this;
    const tags: FlvTag[] = [];
    queue.put(bytes);
    for (;;) {
      if (!this.isHeaderRead) {
        const header = queue.getView(FILE_HEADER_SIZE);
        if (!header) return tags;
        this.readFileHeader(header);
      } else if (!this.tag) {
        const header = queue.getView(TAG_HEADER_SIZE);
        if (!header) return tags;
        this.tag = readTagHeader(header);
      } else {
        const { tagType, dataSize, timestamp } = this.tag;
        if (queue.unreadLen < dataSize + PREVIOUS_TAG_SIZE) return tags;
        if (this.knownTypes.has(tagType)) {
          const body = queue.getView(dataSize);
          if (body) tags.push({ tagType, timestamp, body });
        } else queue.skip(dataSize);
        queue.skip(PREVIOUS_TAG_SIZE);
        this.tag = undefined;
      }
    }
  }

  /** The next bytes begin with a file header. */
  reset(): void {
    this.queue.clear();
    this.isHeaderRead = false;
    this.tag = undefined;
  }

  private readFileHeader(header: Uint8Array): void {
    if (readAscii(header, 0, 3) !== "FLV" || header[3] !== 1) this.onWrongHead();
    const hasAudio = (header[4] & 4) !== 0;
    const hasVideo = (header[4] & 1) !== 0;
    this.logger.i(TAG, "head audio: ", hasAudio, " video: ", hasVideo);
    this.trackInfo = { hasAudio, hasVideo };
    this.isHeaderRead = true;
  }
}

function readTagHeader(bytes: Uint8Array): TagHeader {
  return {
    tagType: bytes[0],
    dataSize: readUint24(bytes, 1),
    // The extension byte holds the highest bits.
    timestamp: readUint24(bytes, 4) + bytes[7] * 2 ** 24,
  };
}
