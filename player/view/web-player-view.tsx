import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef } from "react";

export interface WebPlayerHandle {
  /** Resolves even when the browser refuses to start. */
  play: () => Promise<void>;
  pause: () => void;
  /** In seconds. */
  currentTime: number;
  /** In seconds; not a number until the metadata is known. */
  readonly duration: number;
  /** From 0 to 1; what lies outside is brought within. */
  volume: number;
}

export interface WebPlayerViewProps {
  src: string;
  poster?: string;
  preload?: "none" | "auto";
  /** The player's own controls. */
  controls?: boolean;
  className?: string;
  /** For the hotkey plugin, of which there is none so far. */
  disableHotkey?: boolean;
  onTimeUpdate?: () => void;
  onLoadedMetadata?: () => void;
  onPlay?: () => void;
  onPause?: () => void;
  ref?: Ref<WebPlayerHandle>;
}

/** Plays a film in a page. */
export function WebPlayerView({ className, disableHotkey: _, ref, ...media }: WebPlayerViewProps) {
  const video = useRef<HTMLVideoElement>(null);
  useImperativeHandle(ref, () => handleOf(video), []);

  // A film that is ready while its page is still being put together tells nobody.
  const tellMetadata = useEffectEvent(() => media.onLoadedMetadata?.());
  useEffect(() => {
    const element = video.current;
    if (element && element.readyState >= element.HAVE_METADATA) tellMetadata();
    return () => {
      // Lets go of the decoder and of the connection.
      element?.removeAttribute("src");
      element?.load();
    };
  }, []);

  return (
    <div className={className}>
      <video {...media} ref={video} playsInline className="size-full object-contain" />
    </div>
  );
}

function handleOf(video: { readonly current: HTMLVideoElement | null }): WebPlayerHandle {
  return {
    async play() {
      try {
        await video.current?.play();
      } catch (error) {
        console.warn("The film did not start", error);
      }
    },
    pause: () => video.current?.pause(),
    get currentTime() {
      return video.current?.currentTime ?? 0;
    },
    set currentTime(time) {
      if (video.current && Number.isFinite(time)) video.current.currentTime = time;
    },
    get duration() {
      return video.current?.duration ?? Number.NaN;
    },
    get volume() {
      return video.current?.volume ?? 1;
    },
    set volume(volume) {
      if (video.current && Number.isFinite(volume)) {
        video.current.volume = Math.min(Math.max(volume, 0), 1);
      }
    },
  };
}
