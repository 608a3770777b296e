import { UserAgentInfo } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { type BusHandlers, EventBusConsumer } from "./consumer-manager.ts";

const TAG = "ios-compatible";
const STUCK_MS = 1000;
const KICK_SEC = 0.001;

/** On iOS a page that comes back into view may play without moving: a tiny seek wakes it up. */
export class IosCompatibleConsumer extends EventBusConsumer implements BusHandlers {
  private isArmed = false;
  private timeout: number | undefined;

  constructor(
    private readonly context: Pick<KernelContext, "logger" | "timer" | "currentTime">,
    private readonly seek: (sec: number) => void,
  ) {
    super();
  }

  getName(): string {
    return TAG;
  }

  onVisibilityChange({ hidden }: { hidden: boolean }): void {
    const { logger } = this.context;
    logger.i(TAG, "visibility change. hidden:", hidden);
    if (hidden || !UserAgentInfo.ios) return;
    this.isArmed = true;
    logger.i(TAG, "ios hidden false. play stuck detector on.");
  }

  onPlay(): void {
    if (!this.isArmed) return;
    const { logger, timer } = this.context;
    this.isArmed = false;
    logger.i(TAG, "on play. start detector timer.");
    this.timeout = timer.addTimeout(() => {
      this.timeout = undefined;
      const { currentTime } = this.context;
      logger.i(TAG, "fix play stuck", currentTime);
      this.seek(currentTime + KICK_SEC);
    }, STUCK_MS);
  }

  onTimeupdate(): void {
    if (this.timeout !== undefined) this.reset();
  }

  onLoad(): void {
    this.reset();
  }

  override destroy(): void {
    this.reset();
    super.destroy();
  }

  private reset(): void {
    this.context.logger.i(TAG, "reset");
    this.isArmed = false;
    this.context.timer.removeTimeout(this.timeout);
    this.timeout = undefined;
  }
}
