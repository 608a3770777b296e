import { useEffect, useRef, useState } from "react";
import type { PlayStatus } from "#app";
import type { WebPlayerHandle } from "#player/view";

interface Playback {
  src: string;
  /** In seconds. */
  currentTime: number;
  /** In seconds; 0 until it is known. */
  duration: number;
  status: PlayStatus;
  hasFailed: boolean;
}

const startOf = (src: string): Playback => ({
  src,
  currentTime: 0,
  duration: 0,
  status: "paused",
  hasFailed: false,
});
const finite = (seconds = 0) => (Number.isFinite(seconds) ? seconds : 0);

/** Drives a `FilmPicture`, which takes `viewProps`, and follows what it does. */
export function usePlayer(src: string) {
  const view = useRef<WebPlayerHandle>(null);
  const [playback, setPlayback] = useState(startOf(src));
  // The view takes another film without a word about the last one.
  if (playback.src !== src) setPlayback(startOf(src));
  const change = (next: Partial<Playback>) => setPlayback((last) => ({ ...last, ...next }));

  // React may hold a finished page back for a moment, and drops what the film tells meanwhile.
  useEffect(() => {
    const duration = finite(view.current?.duration);
    const hasFailed = view.current?.error !== undefined;
    if (duration || hasFailed) setPlayback((last) => ({ ...last, duration, hasFailed }));
  }, []);

  return {
    ...playback,
    play: () => void view.current?.play(),
    pause: () => view.current?.pause(),
    seek(time: number) {
      if (view.current) view.current.currentTime = time;
      // A film that isn't loaded yet goes there without a word.
      change({ currentTime: time });
    },
    setVolume(volume: number) {
      if (view.current) view.current.volume = volume;
    },
    viewProps: {
      ref: view,
      src,
      controls: false,
      hasFailed: playback.hasFailed,
      onTimeUpdate: () =>
        change({
          currentTime: Math.min(finite(view.current?.currentTime), finite(view.current?.duration)),
        }),
      onLoadedMetadata: () => change({ duration: finite(view.current?.duration) }),
      onPlay: () => change({ status: "playing", hasFailed: false }),
      onPause: () => change({ status: "paused" }),
      onError() {
        // What was asked to play still counts as playing.
        view.current?.pause();
        change({ hasFailed: true });
      },
    },
  };
}
