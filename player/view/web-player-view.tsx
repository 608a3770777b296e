import { type Ref, useImperativeHandle, useRef } from "react";

export interface WebPlayerHandle {
  /** Resolves also when the browser refuses to start. */
  play: () => Promise<void>;
  pause: () => void;
  /** In seconds. */
  currentTime: number;
  /** In seconds; not a number until the metadata is known. */
  readonly duration: number;
  /** From 0 to 1; values outside are brought within. */
  volume: number;
}

export interface WebPlayerViewProps {
  src: string;
  poster?: string;
  preload?: "none" | "auto";
  /** The player's own controls. */
  controls?: boolean;
  className?: string;
  disableHotkey?: boolean;
  onTimeUpdate?: () => void;
  onLoadedMetadata?: () => void;
  onPlay?: () => void;
  onPause?: () => void;
  ref?: Ref<WebPlayerHandle>;
}

/** Plays a film. */
export function WebPlayerView({
  src,
  poster,
  preload = "auto",
  controls = false,
  className,
  disableHotkey: _,
  onTimeUpdate,
  onLoadedMetadata,
  onPlay,
  onPause,
  ref,
}: WebPlayerViewProps) {
  const element = useRef<HTMLVideoElement>(null);
  useImperativeHandle(
    ref,
    () => ({
      async play() {
        await element.current
          ?.play()
          .catch((error) => console.warn("The film didn't start", error));
      },
      pause: () => element.current?.pause(),
      get currentTime() {
        return element.current?.currentTime ?? 0;
      },
      set currentTime(time) {
        if (element.current) element.current.currentTime = time;
      },
      get duration() {
        return element.current?.duration ?? Number.NaN;
      },
      get volume() {
        return element.current?.volume ?? 1;
      },
      set volume(volume) {
        if (element.current) element.current.volume = Math.min(Math.max(volume, 0), 1);
      },
    }),
    [],
  );
  return (
    <div className={className}>
      {/* biome-ignore lint/a11y/useMediaCaption: the films carry their captions in the picture */}
      <video
        ref={element}
        src={src}
        poster={poster}
        preload={preload}
        controls={controls}
        playsInline
        style={{ width: "100%", height: "100%", objectFit: "contain" }}
        onTimeUpdate={onTimeUpdate}
        onLoadedMetadata={onLoadedMetadata}
        onPlay={onPlay}
        onPause={onPause}
      />
    </div>
  );
}
