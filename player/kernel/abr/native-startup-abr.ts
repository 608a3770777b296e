import { KEvents } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { AbrAlgorithm, type AbrContext } from "./abr-algorithm.ts";
import { AbrAlgorithmType, AbrConfig } from "./abr-config.ts";

const TAG = "abr-algorithm-native";

class NativeStartupConfig extends AbrConfig {
  override startBitrateLimit = false;
  /** Buffered seconds that complete a measurement. */
  startupTestBufferSecThreshold = 5;
}

/** One start of playback, in ms and kbit/s. */
interface Measurement {
  started: number;
  speed: number;
  hasPicture: boolean;
  /** The element stopped loading before it had a picture. */
  isSuspended: boolean;
}

type ElementContext = AbrContext & Pick<KernelContext, "video">;

/** Measures how fast a media element fills its own buffer, so that the next load starts well. */
export class NativeStartupAbr extends AbrAlgorithm<NativeStartupConfig, ElementContext> {
  private readonly speeds: number[] = [];
  private running: Measurement | undefined;

  constructor(context: ElementContext, config: Partial<NativeStartupConfig>) {
    const { NATIVE, VOD_MSE, MULTIPART } = AbrAlgorithmType;
    super(context, NATIVE, { ...new NativeStartupConfig(), ...config }, [VOD_MSE, MULTIPART]);
    const bus = context.evt.as("follow-up");
    const threshold = this.config.startupTestBufferSecThreshold;
    this.owned.push(
      bus.on(KEvents.LOADEDDATA, () => this.onPicture()),
      bus.on(KEvents.CANPLAY, () => this.onPicture()),
      bus.on(KEvents.PROGRESS, () => this.measure(threshold)),
      bus.on(KEvents.SUSPEND, () => {
        if (this.running) this.running.isSuspended ||= !this.running.hasPicture;
        this.measure(0);
      }),
    );
  }

  override onLevelLoad(position: number): void {
    this.running = {
      started: performance.now(),
      speed: 0,
      hasPicture: false,
      isSuspended: false,
    };
    super.onLevelLoad(position);
  }

  /** Nobody but the element sees the bytes. */
  onKeyPoint(): void {}

  override destroy(): void {
    this.logger.i(TAG, "destroy");
    this.write();
    super.destroy();
  }

  private onPicture(): void {
    const { running, config } = this;
    if (!running) return;
    if (!running.hasPicture && running.isSuspended)
      this.measure(config.startupTestBufferSecThreshold);
    running.hasPicture = true;
  }

  private measure(moreThanSec: number): void {
    const { running, context } = this;
    const level = this.levels[this.current];
    const { buffered } = context.video;
    let sec = 0;
    for (let i = 0; i < buffered.length; i++) sec += buffered.end(i) - buffered.start(i);
    if (!running || !level || running.speed > 0 || sec <= moreThanSec) return;
    const duration = performance.now() - running.started;
    running.speed = ((sec * level.abrBitrate) / duration) * 1000;
    this.logger.i(TAG, "calculate start up speed.", running.speed);
    this.speeds.push(running.speed);
    this.write();
    this.tell(running.speed);
  }

  private write(): void {
    const { current, currentIdx } = this.context.lctx;
    const speed = this.speeds.reduce((before, speed) => this.smooth(before, speed), 0);
    if (current && speed > 0) this.remember(currentIdx, current.abrBitrate, speed);
  }
}
