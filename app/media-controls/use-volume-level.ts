import { useEffect, useEffectEvent, useState } from "react";

export interface VolumeLevelOptions {
  /** The volume at the start, as a fraction; exactly 0 starts muted. */
  value: number;
  /** The volume to go back to from a muted start. */
  volumeCache?: number;
  /** Gets the volume as a fraction, at the start and after every change. */
  onChange: (volume: number) => void;
}

/** The volume of a slider in percent, which it keeps while muted. */
export function useVolumeLevel({ value, volumeCache, onChange }: VolumeLevelOptions) {
  const [level, setLevel] = useState((volumeCache ?? value) * 100 || 100);
  const [muted, setMuted] = useState(value === 0);

  const report = useEffectEvent(onChange);
  useEffect(() => {
    if (!muted) report(level / 100);
    else if (level > 0) report(0);
  }, [level, muted]);

  return {
    /** What the slider shows. */
    shown: muted ? 0 : level,
    muted,
    toggleMuted: () => setMuted(!muted),
    setLevel(next: number) {
      setLevel(next);
      setMuted(false);
    },
  };
}
