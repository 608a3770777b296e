import { KEvents } from "#player/base";
import type { MediaSegment, PipelineEvents } from "../pipeline/records/payloads.ts";
import type {
  MuxPush,
  RemuxConfig,
  TransmuxData,
  TypeSupported,
} from "../pipeline/records/settings.ts";
import {
  MuxWorkerCommand,
  type MuxWorkerMessage,
  type WorkerReply,
} from "../pipeline/records/worker-messages.ts";
import { createMuxCommands } from "../pipeline/worker/mux-commands.ts";

export interface FeedOptions {
  config?: Partial<RemuxConfig>;
  typeSupported?: TypeSupported;
  vendor?: string;
}

type StartAndEnd = "contiguous" | "trackSwitch" | "discontinuity" | "fragEnd";

/** Of one push. */
interface PieceOptions
  extends Pick<MuxPush, StartAndEnd>,
    Partial<Omit<MuxPush, StartAndEnd | "data" | "transmuxData">> {
  transmuxData?: Partial<TransmuxData>;
}

/** Of one fragment, or of a source that is one. */
export interface FragmentOptions extends Partial<PieceOptions> {
  /** Bytes of a push; all in one when absent. */
  pieceSize?: number;
}

/** Feeds sources to the pipeline as the player does, and keeps what it answers. */
export class Feeder {
  constructor(
    /** Everything that was answered so far. */
    readonly replies: WorkerReply[],
    private readonly post: (message: MuxWorkerMessage, transfer: ArrayBuffer[]) => void,
    { config = {}, typeSupported = {}, vendor = "" }: FeedOptions,
  ) {
    const settings = {
      enableSoftwareAES: true,
      wasmDecoderEnabled: true,
      enableRemuxBufferSecLimit: true,
      maxAudioFramesDrift: 5,
      maxRemuxBufferSec: 30,
    };
    this.send({
      cmd: MuxWorkerCommand.INIT,
      typeSupported: { mpeg: true, opus: true, aac: true, h264: true, av1: true, ...typeSupported },
      config: { ...settings, ...config },
      vendor,
      hasExternalLogger: false,
      contextId: 1,
    });
  }

  /** Pushes a whole fragment. Its first push starts a track unless the options say otherwise. */
  push(fragment: Uint8Array, { pieceSize, ...options }: FragmentOptions = {}): this {
    const size = pieceSize ?? Math.max(1, fragment.length);
    for (let start = 0; start === 0 || start < fragment.length; start += size) {
      const isFirst = start === 0;
      this.pushPiece(new Uint8Array(fragment.subarray(start, start + size)), {
        ...options,
        contiguous: !isFirst || (options.contiguous ?? false),
        trackSwitch: isFirst && (options.trackSwitch ?? true),
        discontinuity: isFirst && (options.discontinuity ?? false),
        fragEnd: start + size >= fragment.length && (options.fragEnd ?? true),
        transmuxData: { progress: pieceSize !== undefined, ...options.transmuxData },
      });
    }
    return this;
  }

  /**
   * Loads a whole file, also one whose index lies behind the media data: that is loaded first, and
   * then everything from the first key frame on. Needs the answers at once.
   */
  load(file: Uint8Array, options: FragmentOptions = {}): this {
    this.push(file, options);
    const [index] = this.payloads(KEvents.MP4_NOT_FASTSTART);
    if (!index) return this;
    this.push(file.subarray(index.pos), options);
    const [start] = this.payloads(KEvents.METADATA).at(-1)?.keyframes ?? [];
    if (!start) return this;
    return this.push(file.subarray(start.position), { ...options, timeOffset: start.time });
  }

  /** One push, whose buffer goes to the pipeline. */
  pushPiece(data: Uint8Array<ArrayBuffer>, { transmuxData, ...push }: PieceOptions): void {
    const message = {
      cmd: MuxWorkerCommand.PUSH,
      data,
      decryptdata: null,
      initSegment: null,
      timeOffset: 0,
      accurateTimeOffset: true,
      ...push,
      transmuxData: {
        remuxId: 1,
        hasAudio: true,
        hasVideo: true,
        audioCodec: "",
        duration: 0,
        ...transmuxData,
      },
    };
    this.send(message, [data.buffer]);
  }

  end(): this {
    this.send({ cmd: MuxWorkerCommand.LOAD_END });
    return this;
  }

  send(message: MuxWorkerMessage, transfer: ArrayBuffer[] = []): void {
    this.post(message, transfer);
  }

  /** The payloads of one event, in order. */
  payloads<Event extends keyof PipelineEvents>(event: Event): PipelineEvents[Event][] {
    return this.replies.flatMap((reply) => (isOf(reply, event) ? [reply.data] : []));
  }

  /** What goes to one media-source buffer. The payloads in a row are a fragmented MP4. */
  segments(type: MediaSegment["type"]): MediaSegment[] {
    const segments = this.payloads(KEvents.PARSING_DATA).flatMap((data) => data.segments);
    return segments.filter((segment) => segment.type === type);
  }
}

function isOf<Event extends keyof PipelineEvents>(
  reply: WorkerReply,
  event: Event,
): reply is WorkerReply<Event, PipelineEvents[Event]> {
  return reply.event === event;
}

/**
 * Runs the pipeline on this thread, in Node or a browser: every push is answered at once. Replies
 * leave as from a worker, with their transferred buffers taken away from the pipeline.
 */
export function createInlineFeeder(options: FeedOptions = {}): Feeder {
  const replies: WorkerReply[] = [];
  const obey = createMuxCommands({
    postMessage: (reply, transfer) => replies.push(structuredClone(reply, transfer)),
  });
  return new Feeder(replies, obey, options);
}
