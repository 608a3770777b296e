import type { Logger } from "#logging";
import {
  ChunkQueue,
  DemuxerType,
  type EngineEmitter,
  ErrorDetails,
  ErrorTypes,
  failureMessage,
  KEvents,
  raiseError,
} from "#player/base";
import type { Demuxer } from "../contracts.ts";
import { AES_BLOCK_SIZE } from "../crypto/aes.ts";
import { Decrypter } from "../crypto/decrypter.ts";
import type { PipelineEvents } from "../records/payloads.ts";
import type {
  DecryptData,
  MuxPush,
  RemuxConfig,
  TransmuxData,
  TypeSupported,
} from "../records/settings.ts";
import { Remuxer } from "../remux/remuxer.ts";
import { type DemuxerKind, demuxerKinds } from "./registry.ts";

const TAG = "demuxer-inline";

/**
 * Until something has come out, a demuxer gets so many bytes at a time: the first picture doesn't wait
 * for all that has been received. A multiple of every chunk size.
 */
const FIRST_PIECE = 174 * 752;

/** What a push says about the first of its bytes. */
type StartFlags = Pick<
  MuxPush,
  "contiguous" | "trackSwitch" | "discontinuity" | "accurateTimeOffset"
>;

/** What the clear bytes run through. Chosen by the first of them. */
interface Line {
  kind: DemuxerKind;
  demuxer: Demuxer;
  remuxer: Remuxer;
}

/**
 * The way into the pipeline: gathers pushed bytes to chunks that the demuxer can digest, decrypts
 * them, finds the demuxer by the first of them, and hands it all. Results are events.
 */
export class DemuxerInline {
  /** Bytes that don't fill a chunk yet. */
  private readonly queue = new ChunkQueue();
  /** Of the first push that was held back entirely. */
  private pendingFlags: StartFlags | undefined;
  private line: Line | undefined;
  private decrypter: Decrypter | undefined;
  /** The last cipher block of an encrypted fragment so far, which the next one is chained to. */
  private carriedIv: Uint8Array | undefined;
  /** Calls that came while WebCrypto is at work on the bytes before them. */
  private waiting: (() => void)[] | undefined;

  constructor(
    private readonly emitter: EngineEmitter<PipelineEvents>,
    private readonly typeSupported: TypeSupported,
    private readonly config: RemuxConfig,
    private readonly vendor: string,
    private readonly logger: Logger,
    private readonly kinds = demuxerKinds,
  ) {}

  pushMuxData(
    data: Uint8Array,
    decryptdata: DecryptData | null,
    initSegment: Uint8Array | null,
    timeOffset: number,
    contiguous: boolean,
    trackSwitch: boolean,
    discontinuity: boolean,
    accurateTimeOffset: boolean,
    fragEnd: boolean,
    transmuxData: TransmuxData,
  ): void {
    const push = {
      data,
      decryptdata,
      initSegment,
      timeOffset,
      contiguous,
      trackSwitch,
      discontinuity,
      accurateTimeOffset,
      fragEnd,
      transmuxData,
    };
    this.inOrder(() => this.take(push));
  }

  /** Puts out everything that the demuxer holds, and drops bytes that it has not got yet. */
  flush(): void {
    this.inOrder(() => {
      this.line?.demuxer.flush();
      this.queue.clear();
    });
  }

  /** The source has no more bytes. */
  end(): void {
    this.inOrder(() => {
      this.line?.remuxer.end();
      this.emitter.emit(KEvents.LOAD_END, {});
    });
  }

  updateConfig(config: RemuxConfig): void {
    this.logger.i(TAG, "update config");
    this.line?.demuxer.updateConfig(config);
  }

  private inOrder(call: () => void): void {
    if (this.waiting) this.waiting.push(call);
    else call();
  }

  private take(push: MuxPush): void {
    if (push.trackSwitch || push.discontinuity) {
      // The bytes held back are void, but a reset that the demuxer hasn't seen is still due.
      push.trackSwitch ||= this.pendingFlags?.trackSwitch === true;
      push.discontinuity ||= this.pendingFlags?.discontinuity === true;
      this.pendingFlags = undefined;
      this.carriedIv = undefined;
      this.queue.clear();
    }
    const begun = this.queue.unreadLen;
    const missing = this.chunkSizeFor(push) - begun;
    const isCut = begun > 0 && missing > 0 && missing < push.data.length;
    if (isCut && this.line && !push.decryptdata) {
      // The chunk that was begun goes first: the others then are a view of what came.
      this.takeChunks({ ...push, data: push.data.subarray(0, missing), fragEnd: false });
      this.takeChunks({ ...push, data: push.data.subarray(missing) });
    } else this.takeChunks(push);
  }

  private takeChunks(push: MuxPush): void {
    const data = this.gather(push);
    if (!data) {
      this.pendingFlags ??= push;
      return;
    }
    const flags = this.pendingFlags ?? push;
    this.pendingFlags = undefined;
    const { key, iv } = push.decryptdata ?? {};
    if (isEncrypted(push) && key && iv && data.length > 0) {
      this.decrypt(data, key, this.carriedIv ?? iv, push, flags);
    } else {
      if (push.fragEnd) this.carriedIv = undefined;
      this.handOver(data, push, flags);
    }
  }

  /** The bytes that may go on now: whole chunks, or all at the end of a fragment. */
  private gather(push: MuxPush): Uint8Array | undefined {
    const { queue } = this;
    const { data, fragEnd } = push;
    const isInPieces = push.transmuxData.progress || isEncrypted(push);
    const chunkSize = isInPieces ? this.chunkSizeFor(push) : 0;
    if (queue.unreadLen === 0 && (fragEnd || chunkSize === 0)) return data;
    queue.put(data);
    if (fragEnd || chunkSize === 0) return queue.getView(queue.unreadLen);
    // The last block of a fragment holds padding, and any block may turn out to be the last.
    const available = isEncrypted(push) ? queue.unreadLen - 1 : queue.unreadLen;
    return available < chunkSize ? undefined : queue.getView(available - (available % chunkSize));
  }

  /** What is gathered comes in multiples of this; 0 for any amount. */
  private chunkSizeFor(push: MuxPush): number {
    const { decryptdata } = push;
    if (!this.line || beginsStream(this.pendingFlags ?? push, push))
      return Math.max(...this.kinds.map(({ demuxer }) => demuxer.probeSize));
    const { minChunkSize = 0, encryptedChunkSize = AES_BLOCK_SIZE } = this.line.demuxer;
    return decryptdata ? encryptedChunkSize : minChunkSize;
  }

  /** Whole fragments may go to WebCrypto; those that come in pieces are decrypted in software. */
  private decrypt(
    cipher: Uint8Array,
    key: Uint8Array,
    iv: Uint8Array,
    push: MuxPush,
    flags: StartFlags,
  ): void {
    if (key.length < AES_BLOCK_SIZE || iv.length !== AES_BLOCK_SIZE) {
      this.pendingFlags = flags;
      this.report(new Error(`AES-128 key of ${key.length} bytes, vector of ${iv.length}`));
      return;
    }
    this.decrypter ??= new Decrypter(this.logger, this.config);
    const isWhole = push.fragEnd && !this.carriedIv;
    this.carriedIv = push.fragEnd ? undefined : cipher.slice(-AES_BLOCK_SIZE);
    if (!isWhole) {
      const plain = this.decrypter.softwareDecrypt(cipher, key, iv, push.fragEnd);
      this.handOver(plain, push, flags);
      return;
    }
    const calls: (() => void)[] = [];
    this.waiting = calls;
    this.decrypter.decrypt(cipher, key, iv, (plain) => {
      this.handOver(plain, push, flags);
      this.waiting = undefined;
      for (const call of calls) this.callLate(call);
    });
  }

  /** Nobody is left to catch what a call throws that had to wait. */
  private callLate(call: () => void): void {
    try {
      this.inOrder(call);
    } catch (failure) {
      this.report(failure);
    }
  }

  private handOver(data: Uint8Array, push: MuxPush, flags: StartFlags): void {
    try {
      // Fragments that have an initialisation segment may begin with any box.
      const head = push.initSegment ?? data;
      if (!this.line || beginsStream(flags, push)) this.chooseLine(head);
      if (!this.line) {
        this.pendingFlags = flags;
        return;
      }
      const { demuxer, remuxer } = this.line;
      const { transmuxData } = push;
      if (flags.trackSwitch || flags.discontinuity) {
        demuxer.resetInitSegment(transmuxData, push.initSegment);
        remuxer.resetInitSegment(transmuxData);
      }
      if (flags.discontinuity) {
        demuxer.resetTimeStamp();
        remuxer.resetTimeStamp();
      }
      // A clear fragment ends the decryption of samples.
      demuxer.setDecryptData?.(push.decryptdata ?? {});
      feed(demuxer, data, push, flags);
    } catch (failure) {
      this.report(failure);
    }
  }

  private chooseLine(head: Uint8Array): void {
    const kind = this.kinds.find(({ demuxer }) => demuxer.probe(head));
    if (!kind) {
      if (!this.line)
        this.emitError(ErrorDetails.DEMUX_NOT_FOUND, "no demux matching with content found");
      return;
    }
    if (kind === this.line?.kind) return;
    this.line?.demuxer.destroy();
    const { logger, emitter, config, typeSupported } = this;
    // FLV needs none of what is done for the browsers of a vendor.
    const vendor = kind.type === DemuxerType.FLV ? "" : this.vendor;
    // It knows what the element has got so far.
    const remuxer =
      this.line?.remuxer ?? new Remuxer(logger, emitter, config, typeSupported, vendor);
    const demuxer = new kind.demuxer(logger, emitter, remuxer, config, typeSupported, vendor);
    emitter.emit(KEvents.DEMUXER_DETECTED, { type: kind.type });
    this.line = { kind, demuxer, remuxer };
  }

  private report(failure: unknown): void {
    this.logger.e(TAG, failure);
    this.emitError(ErrorDetails.REMUX_ERROR, failureMessage(failure));
  }

  private emitError(details: ErrorDetails, reason: string): void {
    raiseError(this.emitter, ErrorTypes.MUX_ERROR, details, reason);
  }
}

/** The levels of a playlist may be of different containers. Only its fragments begin with their head. */
function beginsStream({ trackSwitch }: StartFlags, { transmuxData }: MuxPush): boolean {
  return trackSwitch && transmuxData.fragSn !== undefined;
}

function feed(demuxer: Demuxer, data: Uint8Array, push: MuxPush, flags: StartFlags): void {
  const { timeOffset, fragEnd, transmuxData } = push;
  const { fragSn, progress } = transmuxData;
  const { accurateTimeOffset } = flags;
  let { contiguous } = flags;
  let rest = data;
  while (progress && demuxer.firstRemux && rest.length > FIRST_PIECE) {
    const piece = rest.subarray(0, FIRST_PIECE);
    demuxer.append(piece, timeOffset, contiguous, accurateTimeOffset, false, fragSn);
    rest = rest.subarray(FIRST_PIECE);
    contiguous = true;
  }
  demuxer.append(rest, timeOffset, contiguous, accurateTimeOffset, fragEnd, fragSn);
}

function isEncrypted({ decryptdata }: MuxPush): boolean {
  return decryptdata?.method === "AES-128";
}
