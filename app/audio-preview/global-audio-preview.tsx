import { useAtomValue, useSetAtom } from "jotai";
import { useEffect, useRef } from "react";
import { globalAudioAtom, globalAudioDomAtom, useAudioControls } from "./audio-state.ts";

/** Plays the sound that any signed-in page tries out. Mounted once, by their layout. */
export function GlobalAudioPreview() {
  const element = useRef<HTMLAudioElement>(null);
  const publish = useSetAtom(globalAudioDomAtom);
  const { src, isPlaying } = useAtomValue(globalAudioAtom);
  const { setCurrentTime, setDuration, setPlaying } = useAudioControls();

  useEffect(() => publish(element.current), [publish]);
  useEffect(() => {
    if (isPlaying && src) void element.current?.play();
    else element.current?.pause();
  }, [isPlaying, src]);

  return (
    // biome-ignore lint/a11y/useMediaCaption: music and effects have nothing to read
    <audio
      ref={element}
      src={src || undefined}
      className="hidden"
      onLoadedMetadata={(event) => setDuration(event.currentTarget.duration)}
      onTimeUpdate={(event) => setCurrentTime(event.currentTarget.currentTime)}
      onEnded={() => {
        setCurrentTime(0);
        setPlaying(false);
      }}
    />
  );
}
