import type { Logger } from "#logging";
import type { Demuxer, SampleRemuxer } from "../base/contracts.ts";
import type { EngineEmitter } from "../base/emitter.ts";
import { Decrypter } from "../crypto/decrypter.ts";
import { ChunkQueue } from "../io/chunk-queue.ts";
import type {
  DecryptData,
  MuxPush,
  RemuxConfig,
  TransmuxData,
  TypeSupported,
} from "../records/settings.ts";
import { Remuxer } from "../remux/remuxer.ts";
import { DemuxerType } from "../vocab/enums.ts";
import { createErrorRecord, ErrorDetails, ErrorTypes, failureMessage } from "../vocab/errors.ts";
import { KEvents } from "../vocab/events.ts";
import { demuxerKinds } from "./registry.ts";

const TAG = "demuxer-inline";

/** What a push says about the first of its bytes. */
type StartFlags = Pick<
  MuxPush,
  "contiguous" | "trackSwitch" | "discontinuity" | "accurateTimeOffset"
>;

/** What the clear bytes run through. Chosen once, by the first of them. */
interface Line {
  demuxer: Demuxer;
  remuxer: SampleRemuxer;
}

/**
 * The way into the pipeline: decrypts pushed bytes, finds the demuxer by the first of them, and
 * hands it all. Results are events.
 */
export class DemuxerInline {
  /** Clear bytes that are too few to know the demuxer, and the flags of the first push among them. */
  private readonly queue = new ChunkQueue();
  private heldFlags: StartFlags | undefined;
  private line: Line | undefined;
  private decrypter: Decrypter | undefined;
  /** Calls that came while WebCrypto is at work on the bytes before them. */
  private waiting: (() => void)[] | undefined;

  constructor(
    private readonly emitter: EngineEmitter,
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
    this.inOrder(() => this.emitter.emit(KEvents.LOAD_END, {}));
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
      push.trackSwitch ||= this.heldFlags?.trackSwitch === true;
      push.discontinuity ||= this.heldFlags?.discontinuity === true;
      this.heldFlags = undefined;
      this.queue.clear();
      this.decrypter?.reset();
    }
    const { key, iv, method } = push.decryptdata ?? {};
    if (method === "AES-128" && key && iv) this.decrypt(push, key, iv);
    else this.gather(push);
  }

  /** Whole fragments may go to WebCrypto; those that come in pieces are decrypted in software. */
  private decrypt(push: MuxPush, key: Uint8Array, iv: Uint8Array): void {
    this.decrypter ??= new Decrypter(this.logger, this.config);
    const { decrypter } = this;
    const isWhole = push.fragEnd && push.data.length > 0 && !decrypter.isStreaming;
    if (isWhole && !decrypter.isSync) {
      void this.decryptLater(push, decrypter.webCryptoDecrypt(push.data, key, iv));
      return;
    }
    try {
      push.data = decrypter.softwareDecrypt(push.data, key, iv, push.fragEnd);
    } catch (failure) {
      this.report(failure);
      return;
    }
    this.gather(push);
  }

  private async decryptLater(push: MuxPush, plain: Promise<Uint8Array>): Promise<void> {
    const calls: (() => void)[] = [];
    this.waiting = calls;
    try {
      push.data = await plain;
      this.gather(push);
    } catch (failure) {
      this.report(failure);
    }
    this.waiting = undefined;
    for (const call of calls) this.inOrder(call);
  }

  /** The first bytes of a source that arrives in pieces wait until they suffice for the probes. */
  private gather(push: MuxPush): void {
    const { queue } = this;
    const needed = this.line || push.fragEnd || !push.transmuxData.progress ? 0 : this.probeSize;
    let data: Uint8Array | undefined = push.data;
    if (queue.unreadLen > 0 || data.length < needed) {
      queue.put(data);
      data = queue.unreadLen < needed ? undefined : queue.getView(queue.unreadLen);
    }
    if (!data || (data.length === 0 && !push.fragEnd)) {
      this.heldFlags ??= push;
      return;
    }
    const flags = this.heldFlags ?? push;
    this.heldFlags = undefined;
    this.handOver(data, push, flags);
  }

  private get probeSize(): number {
    return Math.max(...this.kinds.map(({ demuxer }) => demuxer.probeSize));
  }

  private handOver(data: Uint8Array, push: MuxPush, flags: StartFlags): void {
    try {
      this.line ??= this.createLine(data);
      if (!this.line) {
        this.heldFlags = flags;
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
      demuxer.append(
        data,
        push.timeOffset,
        flags.contiguous,
        flags.accurateTimeOffset,
        push.fragEnd,
        transmuxData.fragSn,
      );
    } catch (failure) {
      this.report(failure);
    }
  }

  private createLine(data: Uint8Array): Line | undefined {
    const kind = this.kinds.find(({ demuxer }) => demuxer.probe(data));
    if (!kind) {
      this.emitError(ErrorDetails.DEMUX_NOT_FOUND, "no demux matching with content found");
      return undefined;
    }
    const { logger, emitter, config, typeSupported } = this;
    // FLV needs none of what is done for the browsers of a vendor.
    const vendor = kind.type === DemuxerType.FLV ? "" : this.vendor;
    const remuxer = new Remuxer(logger, emitter, config, typeSupported, vendor);
    const demuxer = new kind.demuxer(logger, emitter, remuxer, config, typeSupported, vendor);
    emitter.emit(KEvents.DEMUXER_DETECTED, { type: kind.type });
    return { demuxer, remuxer };
  }

  private report(failure: unknown): void {
    this.logger.e(TAG, failure);
    this.emitError(ErrorDetails.REMUX_ERROR, failureMessage(failure));
  }

  private emitError(details: ErrorDetails, reason: string): void {
    this.emitter.emit(KEvents.ERROR, createErrorRecord(ErrorTypes.MUX_ERROR, details, reason));
  }
}
