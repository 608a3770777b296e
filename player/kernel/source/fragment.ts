import type { StreamType } from "#player/base";
import { resolveAddress } from "./addresses.ts";
import { LevelKey } from "./level-key.ts";

/** The `sn` of an initialisation segment. */
export const INIT_SEGMENT = "initSegment";

/**
 * One piece of a playlist level, or the initialisation segment of its pieces. Plain data only: it
 * goes to the decoder's worker with its pictures.
 */
export class Fragment {
  /** The address as the playlist writes it, and the playlist's own. */
  relurl?: string;
  baseurl?: string;
  rawProgramDateTime: string | null = null;
  /** Milliseconds since 1970. */
  programDateTime: number | null = null;
  /** Lines that came before the fragment: the tag's name, then its values. */
  tagList: string[][] = [];
  /** Seconds, as all times but those that say otherwise. */
  duration?: number;
  sn: number | typeof INIT_SEGMENT = 0;
  levelkey?: LevelKey;
  /** What has to be read before the fragment can be. */
  initSegment?: Fragment;
  /** Index of the level or track. */
  level = 0;
  /** On the level's timeline. */
  start = 0;
  /** Counts the discontinuities before the fragment. */
  cc = 0;
  /** The playlist says that there is nothing at its address. */
  isGap = false;

  /** Times found inside the media; absent until it has been remuxed. */
  startPTS?: number;
  endPTS?: number;
  startDTS?: number;
  endDTS?: number;
  /** The latest `startPTS`, and the largest difference, of several remuxes. */
  maxStartPTS = 0;
  deltaPTS?: number;

  dropped = 0;
  type?: StreamType;
  title: string | null = null;
  /** Which address of the level the playlist came from. */
  urlId = 0;
  /** The clear bytes of an initialisation segment, once loaded. */
  data?: Uint8Array;

  private absolute?: string;
  private range: [start: number, end: number] | undefined;
  private decryption?: LevelKey;
  private readonly elementaryStreams = { audio: false, video: false };

  get url(): string {
    if (this.absolute === undefined && this.relurl)
      this.absolute = resolveAddress(this.baseurl ?? "", this.relurl);
    return this.absolute ?? "";
  }

  set url(value: string) {
    this.absolute = value;
  }

  /** Byte offsets, the end exclusive; empty for the whole resource. */
  get byteRange(): readonly number[] {
    return this.range ?? [];
  }

  get byteRangeStartOffset(): number | undefined {
    return this.range?.[0];
  }

  get byteRangeEndOffset(): number | undefined {
    return this.range?.[1];
  }

  /** `value` is "length@offset", or "length" for bytes that follow those of `previous`. */
  setByteRange(value: string, previous?: Fragment): void {
    const [length = "", offset] = value.split("@", 2);
    const start =
      offset === undefined ? (previous?.byteRangeEndOffset ?? 0) : Number.parseInt(offset, 10);
    this.range = [start, start + Number.parseInt(length, 10)];
  }

  /** Both are the same bytes of the same address. */
  isSameResource({ url, byteRange }: Fragment): boolean {
    return url === this.url && byteRange.join() === this.byteRange.join();
  }

  addElementaryStream(kind: "audio" | "video"): void {
    this.elementaryStreams[kind] = true;
  }

  hasElementaryStream(kind: "audio" | "video"): boolean {
    return this.elementaryStreams[kind];
  }

  /** On the level's timeline. */
  get end(): number {
    return this.start + (this.duration ?? 0);
  }

  get endProgramDateTime(): number | null {
    if (!Number.isFinite(this.programDateTime)) return null;
    const duration = Number.isFinite(this.duration) ? (this.duration ?? 0) : 0;
    return (this.programDateTime ?? 0) + duration * 1000;
  }

  /** How the fragment is encrypted; a key without a vector gets that of the sequence number. */
  get decryptdata(): LevelKey | undefined {
    if (this.levelkey) this.decryption ??= this.setDecryptDataFromLevelKey(this.levelkey, this.sn);
    return this.decryption;
  }

  /** The key must still be fetched. */
  get encrypted(): boolean {
    return this.decryptdata?.uri !== undefined && this.decryptdata.key === null;
  }

  createInitializationVector(sn: number): Uint8Array<ArrayBuffer> {
    const vector = new Uint8Array(16);
    new DataView(vector.buffer).setUint32(12, sn);
    return vector;
  }

  setDecryptDataFromLevelKey(key: LevelKey, sn: Fragment["sn"]): LevelKey {
    if (!key.method || !key.uri || key.iv) return key;
    const own = new LevelKey(key.baseuri, key.reluri);
    own.method = key.method;
    own.iv = this.createInitializationVector(sn === INIT_SEGMENT ? 0 : sn);
    return own;
  }
}
