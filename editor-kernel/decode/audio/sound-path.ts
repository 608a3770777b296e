import { type GainPoint, gainAt } from "./gain-curve.ts";

/** No sound can be held back longer. */
export const LONGEST_DELAY_SECONDS = 1;

/** What the sound of an element runs through: a delay that brings it into time, and its volume. */
export class SoundPath {
  private readonly delay: DelayNode;
  private readonly gain: GainNode;

  constructor(private readonly source: AudioNode) {
    this.delay = source.context.createDelay(LONGEST_DELAY_SECONDS);
    this.gain = source.context.createGain();
    this.gain.gain.value = 0;
    source.connect(this.delay).connect(this.gain);
  }

  get output(): AudioNode {
    return this.gain;
  }

  /** Audio time. */
  get now(): number {
    return this.source.context.currentTime;
  }

  get isRunning(): boolean {
    return this.source.context.state === "running";
  }

  /** Seconds that the sound is held back. */
  get heldBack(): number {
    return this.delay.delayTime.value;
  }

  set heldBack(seconds: number) {
    this.delay.delayTime.value = seconds;
  }

  /** Plans the volume. `timelineStart` is the audio time at which the timeline would have begun. */
  plan(curve: readonly GainPoint[], timelineStart: number): void {
    const { gain, context } = this.gain;
    const now = context.currentTime;
    gain.cancelScheduledValues(0);
    gain.setValueAtTime(gainAt(curve, now - timelineStart), now);
    for (const { time, gain: value } of curve)
      if (timelineStart + time > now) gain.linearRampToValueAtTime(value, timelineStart + time);
  }

  disconnect(): void {
    // Only its own connection: an equal span may be heard from the same source.
    this.source.disconnect(this.delay);
    this.delay.disconnect();
    this.gain.disconnect();
  }
}
