/** What a draft does to the sound of an asset. Times are seconds. */
export interface AudioEffects {
  volume: number;
  fadeInDuration: number;
  fadeOutDuration: number;
}

/** The nodes that the sound of a span runs through: its fade, then its volume. */
export class AudioChain {
  private readonly fade: GainNode;
  private readonly volume: GainNode;

  constructor(
    private readonly source: AudioNode,
    private readonly effects: AudioEffects,
    /** Seconds that the span lasts. */
    private readonly duration: number,
  ) {
    this.fade = source.context.createGain();
    this.volume = source.context.createGain();
    this.setVolume(effects.volume);
    source.connect(this.fade).connect(this.volume);
  }

  get output(): AudioNode {
    return this.volume;
  }

  setVolume(volume: number): void {
    this.volume.gain.value = volume;
  }

  /** Plans the fades on the audio clock for a span that is now at this position. */
  scheduleFade(position: number): void {
    const { gain } = this.fade;
    const now = this.fade.context.currentTime;
    const rest = this.duration - position;
    const { fadeIn, fadeOut } = this.fadeLengths();
    gain.cancelScheduledValues(0);
    gain.setValueAtTime(1, now);
    if (position < fadeIn) {
      gain.setValueAtTime(position / fadeIn, now);
      gain.linearRampToValueAtTime(1, now + fadeIn - position);
    }
    if (fadeOut > 0 && rest > 0) {
      if (rest < fadeOut) gain.setValueAtTime(rest / fadeOut, now);
      else gain.setValueAtTime(1, now + rest - fadeOut);
      gain.linearRampToValueAtTime(0, now + rest);
    }
  }

  disconnect(): void {
    // Only its own connection: an equal span may be heard from the same source.
    this.source.disconnect(this.fade);
    this.fade.disconnect();
    this.volume.disconnect();
  }

  /** Two fades that don't fit into the span get half of it each. */
  private fadeLengths(): { fadeIn: number; fadeOut: number } {
    const { fadeInDuration, fadeOutDuration } = this.effects;
    const room = fadeInDuration > 0 && fadeOutDuration > 0 ? this.duration / 2 : this.duration;
    return { fadeIn: Math.min(fadeInDuration, room), fadeOut: Math.min(fadeOutDuration, room) };
  }
}
