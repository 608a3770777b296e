import {
  AbrAlgorithm,
  type AbrContext,
  highestLevel,
  type KeyPointRecord,
  speedOf,
} from "./abr-algorithm.ts";
import { AbrAlgorithmType, AbrConfig } from "./abr-config.ts";
import { type Arrival, ArrivalSpeed, levelInTime } from "./arrival.ts";
import { RecentSpeeds } from "./recent-speeds.ts";

class MultipartAbrConfig extends AbrConfig {
  /** Buffered seconds that end the caution after a seek. */
  targetBuffer = 10;
  /** Seconds of a fragment that a choice reckons with. */
  duration = 5;
  /** Fragments after a seek that are chosen with caution. */
  speedPredictNum = 3;
}

/**
 * Chooses the level of each next fragment, by the speed of the last one and by what is buffered. A slow
 * fragment is enough to go down; to go up, those before it must speak for it, too.
 */
export class MultipartAbr extends AbrAlgorithm<MultipartAbrConfig> {
  /** Fragments that are still to be chosen with caution. */
  private cautiousSteps = 0;
  private readonly arrivalSpeed = new ArrivalSpeed();
  private readonly recentSpeeds = new RecentSpeeds();

  constructor(context: AbrContext, config: Partial<MultipartAbrConfig>) {
    const { MULTIPART, VOD_MSE } = AbrAlgorithmType;
    super(context, MULTIPART, { ...new MultipartAbrConfig(), ...config }, [VOD_MSE]);
  }

  override onManifestUpdated(): void {
    super.onManifestUpdated();
    this.next = 0;
    this.cautiousSteps = 0;
  }

  onKeyPoint({ byteLength, duration, spendTime, buffered }: KeyPointRecord): void {
    const time = duration || spendTime;
    if (byteLength === 0 || time <= 0) return;
    const speed = speedOf(byteLength, time);
    this.recentSpeeds.add({ byteLength, time });
    const wanted = this.choose(speed, buffered / 1000);
    const next = wanted > this.current ? this.highestLasting(wanted, buffered / 1000) : wanted;
    const level = this.levels[next];
    if (level && next !== this.next) this.remember(next, level.abrBitrate, 0);
    this.next = next;
    this.tell(speed);
  }

  /** A lower level, when the fragment would arrive after all that is buffered, in seconds, is played. */
  levelInTime(arrival: Arrival, buffered: number): number | undefined {
    const { context, levels, current } = this;
    const speed = this.arrivalSpeed.measure(arrival);
    if (speed === undefined) return undefined;
    const bitrates = levels.map(({ abrBitrate }) => abrBitrate);
    const playable = buffered / context.playbackRate;
    const next = levelInTime(bitrates, current, arrival, speed, playable);
    if (next === undefined) return undefined;
    this.next = next;
    this.remember(next, bitrates[next] ?? 0, 0);
    this.tell(speed);
    return next;
  }

  /** `buffered` in ms. */
  onSeek({ isInBuffer, buffered }: { isInBuffer: boolean; buffered: number }): void {
    if (isInBuffer && buffered / 1000 >= this.config.targetBuffer) return;
    this.logger.i("abr-algorithm-multipart", "status change to seek.");
    this.cautiousSteps = this.config.speedPredictNum;
  }

  private choose(speed: number, buffered: number): number {
    if (buffered >= this.config.targetBuffer) this.cautiousSteps = 0;
    if (this.cautiousSteps === 0) return this.chooseByBuffer(speed, buffered);
    this.cautiousSteps--;
    return this.chooseBySpeed(speed);
  }

  /** The highest level up to the wanted one that is likely to stay, or else the current one. */
  private highestLasting(wanted: number, buffered: number): number {
    const { context, levels, current, config, recentSpeeds } = this;
    const { playbackRate } = context;
    const outlook = {
      remaining: buffered / playbackRate,
      duration: config.duration,
      playbackRate,
    };
    const lasting = levels
      .slice(0, wanted + 1)
      .findLastIndex(({ abrBitrate }) => abrBitrate > 0 && recentSpeeds.carry(abrBitrate, outlook));
    return Math.max(current, lasting);
  }

  /** Little is buffered: only a speed that is clearly too low or too high changes the level. */
  private chooseBySpeed(speed: number): number {
    const { levels, current } = this;
    const margin = this.config.speedPredictRatio;
    const rate = levels[current]?.abrBitrate ?? 0;
    if (rate === 0 || (speed >= rate && speed <= rate * margin)) return current;
    const fitting = levels.findLastIndex(({ bitrate }) => bitrate > 0 && speed > bitrate * margin);
    return fitting < 0 ? current : fitting;
  }

  private chooseByBuffer(speed: number, buffered: number): number {
    const { context, levels, current } = this;
    const { playbackRate } = context;
    const { duration } = this.config;
    const candidate = highestLevel(
      levels,
      ({ abrBitrate }) => abrBitrate > 0 && speed > abrBitrate * playbackRate,
    );
    const [now, then] = [levels[current]?.abrBitrate, levels[candidate]?.abrBitrate];
    if (now === undefined || then === undefined) return current;
    const remaining = buffered / playbackRate;
    // Before it runs dry, the next fragment must be here.
    const isUp = then > now && remaining > (then * duration) / speed;
    const isDown = then < now && remaining < (now * duration) / speed + duration;
    return isUp || isDown ? candidate : current;
  }
}
