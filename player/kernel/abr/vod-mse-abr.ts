import { KEvents } from "#player/base";
import { AbrAlgorithm, type AbrContext, type KeyPointRecord, speedOf } from "./abr-algorithm.ts";
import { AbrAlgorithmType, AbrConfig } from "./abr-config.ts";

/** Measures while a file is played, so that the next load starts well. It never changes the level. */
export class VodMseAbr extends AbrAlgorithm {
  private smoothedSpeed = 0;
  private pointCount = 0;

  constructor(context: AbrContext, config: Partial<AbrConfig>) {
    const { MULTIPART, VOD_MSE } = AbrAlgorithmType;
    super(context, VOD_MSE, { ...new AbrConfig(), startBitrateLimit: false, ...config }, [
      MULTIPART,
    ]);
    this.owned.push(
      context.evt.as("follow-up").on(KEvents.HEARTBEAT, () => {
        if (this.pointCount > 1) this.write();
      }),
    );
  }

  onKeyPoint({ byteLength, duration, spendTime }: KeyPointRecord): void {
    const time = duration || spendTime;
    // A last small part can come within no time at all.
    if (byteLength === 0 || time <= 0) return;
    const speed = speedOf(byteLength, time);
    this.smoothedSpeed = this.smooth(this.smoothedSpeed, speed);
    this.tell(speed);
    this.pointCount++;
  }

  override destroy(): void {
    this.logger.i("abr-algorithm-mse-vod", "destroy");
    this.write();
    super.destroy();
  }

  private write(): void {
    const { current, currentIdx } = this.context.lctx;
    if (current && this.smoothedSpeed > 0)
      this.remember(currentIdx, current.abrBitrate, this.smoothedSpeed);
  }
}
