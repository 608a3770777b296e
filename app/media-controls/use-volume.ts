import { useEffect, useEffectEvent, useState } from "react";

export interface VolumeOptions {
  /** The volume at the start, as a fraction. Exactly 0 starts muted. */
  value: number;
  /** What a muted start goes back to. */
  volumeCache?: number;
  /** Gets the volume as a fraction, once at the start and after every change. */
  onChange: (volume: number) => void;
}

/** The volume behind a slider and a mute button. Muting keeps the slider's level. */
export function useVolume({ value, volumeCache, onChange }: VolumeOptions) {
  const [volume, setVolume] = useState((volumeCache ?? value) || 1);
  const [muted, setMuted] = useState(value === 0);

  const report = useEffectEvent(onChange);
  useEffect(() => {
    if (!muted) report(volume);
    // At a level of 0, muting changes nothing.
    else if (volume > 0) report(0);
  }, [volume, muted]);

  return {
    muted,
    /** What the slider shows. */
    percent: muted ? 0 : Math.round(volume * 100),
    setPercent(percent: number) {
      setVolume(percent / 100);
      setMuted(false);
    },
    toggleMuted: () => setMuted(!muted),
  };
}
