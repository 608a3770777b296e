import type { Logger } from "#logging";
import { AbstractDestroyable, type EngineEmitter, KEvents, StreamType } from "#player/base";
import {
  type MuxPush,
  MuxWorkerCommand,
  type MuxWorkerReply,
  type PipelineEvents,
  type RemuxConfig,
  type TransmuxData,
  type WorkerReply,
} from "#player/pipeline";
import type { KernelEvents } from "../bus/kernel-events.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { ArrivalMeter } from "./arrival-meter.ts";
import type { Feeder, ReceivedPart } from "./feeder.ts";
import { MuxThread } from "./mux-thread.ts";

/** Where a part belongs on the element's timeline, and how it follows the one before. */
export type Placement = Pick<
  MuxPush,
  "timeOffset" | "contiguous" | "trackSwitch" | "discontinuity"
>;

/**
 * The door to the media pipeline for a source that is one stream. Results come back on the kernel's
 * bus; those of bytes from before a `reset` are marked as expired there.
 */
export class DemuxFeeder extends AbstractDestroyable implements Feeder {
  protected readonly logger: Logger;
  protected readonly transmuxData: TransmuxData;
  private readonly bus: EngineEmitter<PipelineEvents>;
  private readonly thread: MuxThread;
  /** Parts since the last end of a fragment. */
  private partCount = 0;
  private readonly arrivals: ArrivalMeter;
  /** The next time comes from a jump. */
  private hasJumped = false;
  private hasEnded = false;
  /** The remux ids at which the source has ended, for the answers that are still due. */
  private readonly ends: number[] = [];

  constructor(
    protected readonly context: KernelContext,
    readonly id: StreamType,
    protected readonly tag = "mux-base",
  ) {
    super();
    const { evt, lctx, logger, stat } = context;
    this.logger = logger;
    this.bus = evt;
    this.arrivals = new ArrivalMeter(evt);
    this.transmuxData = {
      audioCodec: stat.audioCodec,
      videoCodec: "",
      duration: 0,
      remuxId: 1,
      hasVideo: lctx.hasVideo,
    };
    logger.i(tag, "constructor", this.transmuxData);
    this.thread = new MuxThread(context, (reply) => this.onReply(reply));
    this.owned.push(this.thread);
  }

  get totalDuration(): number {
    return this.transmuxData.duration ?? 0;
  }

  set totalDuration(sec: number) {
    this.transmuxData.duration = sec;
  }

  init(): void {
    this.thread.start();
  }

  onFragProgress(part: ReceivedPart): void {
    this.take(part, false);
  }

  onFragLoaded(part: ReceivedPart): void {
    this.take(part, true);
  }

  reset(jump: boolean): void {
    this.logger.i(this.tag, "reset: ", jump);
    this.transmuxData.remuxId++;
    this.partCount = 0;
    this.hasJumped = jump;
    this.hasEnded = false;
  }

  end(): void {
    if (this.hasEnded) return;
    this.hasEnded = true;
    this.ends.push(this.transmuxData.remuxId);
    this.thread.post({ cmd: MuxWorkerCommand.LOAD_END });
  }

  updateConfig(config: RemuxConfig): void {
    this.thread.post({ cmd: MuxWorkerCommand.UPDATE_CONFIG, config });
  }

  updateSuffix(suffix: string): void {
    this.transmuxData.suffix = suffix;
  }

  protected place(part: ReceivedPart, isFirst: boolean): Placement | undefined {
    const { remuxContiguous = false, discontinuity = false } = part;
    if (isFirst) this.logger.i(this.tag, "chunk 0 contiguous: ", remuxContiguous);
    return {
      timeOffset: part.context.frag?.start ?? 0,
      contiguous: !isFirst || remuxContiguous,
      trackSwitch: isFirst,
      discontinuity,
    };
  }

  protected onParsing(_data: KernelEvents["parsingData"]): void {}

  protected onParsed(data: KernelEvents["parsedData"]): void {
    data.trackType = this.id;
  }

  protected onRaw(_data: KernelEvents["rawData"]): void {}

  private take(part: ReceivedPart, isLast: boolean): void {
    const placement = this.place(part, this.partCount === 0);
    if (!placement) return;
    this.transmuxData.progress = part.progress;
    this.arrivals.note(part);
    this.partCount = isLast ? 0 : this.partCount + 1;
    if (isLast) this.arrivals.endFragment();
    const data = part.data ?? (isLast ? new Uint8Array(0) : undefined);
    if (data) this.push(data, part, placement, isLast);
  }

  private push(
    data: Uint8Array<ArrayBuffer>,
    { context, initData }: ReceivedPart,
    placement: Placement,
    fragEnd: boolean,
  ): void {
    const { method, key, iv } = context.frag?.decryptdata ?? {};
    const { dropVideo = [] } = this.context.lctx.current ?? {};
    const accurateTimeOffset = !this.hasJumped || context.frag?.start === 0;
    if (!placement.contiguous) this.logger.i(this.tag, " demux contiguous false");
    this.hasJumped = false;
    this.thread.post(
      {
        cmd: MuxWorkerCommand.PUSH,
        data,
        decryptdata: method ? { method, key, iv } : null,
        initSegment: initData ?? null,
        ...placement,
        accurateTimeOffset,
        fragEnd,
        // A copy: what changes from now on belongs to later bytes.
        transmuxData: {
          ...this.transmuxData,
          ...this.soundSettings,
          ...(dropVideo.length > 0 && { dropVideo }),
        },
      },
      [data.buffer],
    );
  }

  /** The viewer may choose between sound that comes apart and that of the levels. */
  private get soundSettings(): Pick<TransmuxData, "hasAudio" | "disableFillSlientForRaw"> {
    const { config, lctx, stat } = this.context;
    const isElsewhere = stat.avSeparated && this.id === StreamType.MAIN;
    return {
      hasAudio: isElsewhere ? false : lctx.hasAudio,
      disableFillSlientForRaw: stat.avSeparated && config.audioEnabled !== false,
    };
  }

  /** Answers the results that can go on now. */
  protected admit(reply: MuxWorkerReply): MuxWorkerReply[] {
    return [reply];
  }

  private onReply(reply: MuxWorkerReply): void {
    // An end from before a jump would cut off what follows it.
    if (reply.event === KEvents.LOAD_END && this.ends.shift() !== this.transmuxData.remuxId) return;
    const isVoid = isResult(reply) && this.expires(reply);
    for (const ready of isVoid ? [reply] : this.admit(reply)) this.handOn(ready);
  }

  private handOn(reply: MuxWorkerReply): void {
    // Whoever heard of the one before may have gone elsewhere.
    if (isResult(reply) && !this.expires(reply)) {
      if (reply.event === KEvents.PARSING_DATA) this.onParsing(reply.data);
      else if (reply.event === KEvents.PARSED_DATA) this.onParsed(reply.data);
      else this.onRaw(reply.data);
    }
    this.forward(reply);
  }

  private expires({ event, data }: ResultReply): boolean {
    if (data.expired) return true;
    if (!data.extra || data.extra.remuxId === this.transmuxData.remuxId) return false;
    data.expired = true;
    if (event !== KEvents.RAW_DATA) this.logger.i(this.tag, "expired", event);
    return true;
  }

  private forward<Event extends keyof PipelineEvents>({
    event,
    data,
  }: WorkerReply<Event, PipelineEvents[Event]>): void {
    this.bus.emit(event, data);
  }
}

function isResult(reply: MuxWorkerReply): reply is ResultReply {
  const { PARSING_DATA, PARSED_DATA, RAW_DATA } = KEvents;
  return reply.event === PARSING_DATA || reply.event === PARSED_DATA || reply.event === RAW_DATA;
}

type ResultReply = Extract<
  MuxWorkerReply,
  { event: typeof KEvents.PARSING_DATA | typeof KEvents.PARSED_DATA | typeof KEvents.RAW_DATA }
>;
