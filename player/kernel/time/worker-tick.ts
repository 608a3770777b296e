import { AbstractDestroyable } from "#player/base";
import { createEngineWorker, TickWorker, TickWorkerCommand } from "#player/pipeline";

/** Ticks of a worker, which go on at full pace while the page is hidden. */
export class WorkerTick extends AbstractDestroyable {
  /** Ticks have been asked for. */
  running = false;
  private worker: Worker | undefined;
  private onTick: (() => void) | undefined;

  /** `onFailure` is called when ticks that were promised no longer come. */
  constructor(private readonly onFailure: () => void) {
    super();
    const worker = createEngineWorker(TickWorker);
    worker?.addEventListener("message", () => this.onTick?.());
    worker?.addEventListener("error", () => {
      this.destroy();
      this.onFailure();
    });
    this.worker = worker;
  }

  /** The worker exists and has not failed. */
  get activated(): boolean {
    return this.worker !== undefined;
  }

  start(onTick: () => void): void {
    if (!this.worker) return;
    this.onTick = onTick;
    this.worker.postMessage({ cmd: TickWorkerCommand.START });
    this.running = true;
  }

  stop(): void {
    this.worker?.postMessage({ cmd: TickWorkerCommand.STOP });
    this.running = false;
  }

  override destroy(): void {
    this.worker?.terminate();
    this.worker = undefined;
    this.onTick = undefined;
    this.running = false;
    super.destroy();
  }
}
