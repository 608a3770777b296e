import { useSetAtom } from "jotai";
import { useCallback, useEffect, useRef } from "react";
import { flushSync } from "react-dom";
import { globalAudioDomAtom, useAudioControls, useAudioProperty } from "./audio-state.ts";

/** Plays the sound that the user tries out. The signed-in pages share it, so their layout has it. */
export function GlobalAudioPreview() {
  const audio = useRef<HTMLAudioElement>(null);
  const publish = useSetAtom(globalAudioDomAtom);
  const src = useAudioProperty("src");
  const isPlaying = useAudioProperty("isPlaying");
  const { setCurrentTime, setDuration, setPlaying, clear } = useAudioControls();

  useEffect(() => {
    const element = audio.current;
    publish(element);
    return () => {
      // Out of the page, the element would play on.
      element?.pause();
      publish(null);
      clear();
    };
  }, [publish, clear]);

  /** The effects hear of it at once, or a start that follows before they do would be no change. */
  const rest = useCallback(() => flushSync(() => setPlaying(false)), [setPlaying]);

  const play = useCallback(async () => {
    try {
      // What has failed once plays no more until it is loaded anew.
      if (audio.current?.error) audio.current.load();
      await audio.current?.play();
    } catch (error) {
      // A pause or another sound came first.
      if (error instanceof DOMException && error.name === "AbortError") return;
      console.warn("The sound can't be played", error);
      rest();
    }
  }, [rest]);

  useEffect(() => {
    const element = audio.current;
    if (!element) return;
    if (src) element.src = src;
    else element.removeAttribute("src");
    setDuration(0);
    element.load();
    if (src) void play();
  }, [src, play, setDuration]);

  useEffect(() => {
    if (isPlaying) void play();
    else audio.current?.pause();
  }, [isPlaying, play]);

  return (
    // biome-ignore lint/a11y/useMediaCaption: music and sound effects have no words
    <audio
      ref={audio}
      className="hidden"
      onLoadedMetadata={({ currentTarget }) => setDuration(currentTarget.duration)}
      onTimeUpdate={({ currentTarget }) => setCurrentTime(currentTarget.currentTime)}
      onError={rest}
      onEnded={() => {
        setCurrentTime(0);
        rest();
      }}
    />
  );
}
