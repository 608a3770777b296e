/*
 * Gives the rest of the player one way to command a decoder, wherever it runs. `init` picks a
 * worker or an inline decoder, and from then on every command becomes a message that goes through
 * `send`. A worker gets it posted, while an inline decoder obeys it through the same `obeyDecoder`
 * that the worker uses. `init` has to come before `start`, and `start` before there is anything to
 * feed.
 */
import { type CodecType, type Destroyable, ErrorTypes, type WasmDecoder } from "#player/base";
import { createEngineWorker, type RawDataPayload } from "#player/pipeline";
import type { DecLib, DecMediaInfo } from "../contracts.ts";
import type { DecodeContext } from "../decode-context.ts";
import { readClocks, WorkerLink } from "../worker-link.ts";
import { type DecoderMessage, type DecoderState, VideoWorkerCommand } from "../worker-messages.ts";
import { obeyDecoder } from "./decoder-commands.ts";
import DecoderWorker from "./decoder-worker.ts?worker&inline";
import { VideoDecInline } from "./video-dec-inline.ts";

const role = { tag: "dec-wrapper", errorType: ErrorTypes.DECODER_ERROR, errorPrefix: "dec: " };

/** A decoder in a worker, or on the page's thread; its events come on the kernel's bus either way. */
export class DecoderWrapper implements Destroyable {
  /** Goes with every reset, and comes back with every picture. */
  id = 1;
  /**
   * At most one of this and `decoder` is set; before `init` and after `destroy` neither is.
   */
  private worker: WorkerLink<DecoderMessage> | undefined;
  private decoder: VideoDecInline | undefined;

  constructor(private readonly context: DecodeContext) {}

  get isUseingWorker(): boolean {
    return this.worker !== undefined;
  }

  init(useWorker = true): void {
    const { context } = this;
    // There may be no worker even when one is asked for. Decoding then falls back to the page's
    // thread.
    const worker = useWorker ? createEngineWorker(DecoderWorker) : undefined;
    if (worker) this.worker = new WorkerLink(worker, context, role);
    else this.decoder = new VideoDecInline(context.logger, context.evt);
  }

  start(
    lib: DecLib,
    threads: number,
    simd: boolean,
    codecType: CodecType,
    decoderType: WasmDecoder,
  ): void {
    // A logger's functions can't be cloned into a worker, so the message only says whether there
    // is an external one.
    const { id, context } = this;
    this.send({
      cmd: VideoWorkerCommand.INIT_265,
      id,
      lib,
      config: context.getDecConfig(),
      simd,
      threads,
      sync: readClocks(),
      codecType,
      decoderType,
      contextId: context.id,
      hasExternalLogger: context.config.logger !== undefined,
    });
  }

  append(data: RawDataPayload): void {
    this.send({ cmd: VideoWorkerCommand.APPEND_DATA, data });
  }

  endOfData(): void {
    this.send({ cmd: VideoWorkerCommand.END_OF_DATA });
  }

  updateMediaInfo(mediaInfo: DecMediaInfo): void {
    this.send({ cmd: VideoWorkerCommand.MEDIA_INFO, mediaInfo });
  }

  /**
   * The message takes `id` as it is now, so a new id has to be set before this call.
   */
  reset(seeking: boolean): void {
    this.send({ cmd: VideoWorkerCommand.RESET, decId: this.id, seeking });
  }

  /** In ms. */
  seek(time: number, id: number): void {
    this.send({ cmd: VideoWorkerCommand.SEEK, time, id });
  }

  update(state: DecoderState): void {
    this.send({ cmd: VideoWorkerCommand.UPDATE_STATE, ...state });
  }

  destroy(): void {
    this.worker?.destroy();
    this.worker = undefined;
    this.decoder?.destroy();
    this.decoder = undefined;
  }

  /**
   * Without a decoder the message is dropped silently. An inline decoder obeys before this
   * returns, so its events may reach listeners while the caller is still in the middle of its own
   * work.
   */
  private send(message: DecoderMessage): void {
    if (this.worker) this.worker.post(message);
    else if (this.decoder) obeyDecoder(this.decoder, message);
  }
}
