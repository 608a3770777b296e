/*
 * Works out and draws what the film holds at a fraction of the timeline. The hook turns the
 * fraction into seconds and, if there is one, a thumbnail, and keeps them as `shown`: after a
 * delay the first time, at once while something is shown. The component gets that state as a prop,
 * draws nothing without it and places its box along the track. Both read the duration from the
 * progress store without subscribing to it here.
 */
import { type RefObject, useCallback, useEffect, useLayoutEffect, useRef, useState } from "react";
import { IS_MOBILE } from "../../base/platform.ts";
import type { Thumbnail } from "../base/deps.ts";
import { FloatLayer } from "../base/enums.ts";
import { roles } from "../base/roles.ts";
import { useControlBar } from "../state/control-bar.ts";
import { clockText } from "./clock-text.ts";

/**
 * Milliseconds before the first appearance.
 */
const SHOW_DELAY = 300;
/** The height of a thumbnail, in em. */
const HEIGHT = 6;

interface Shown {
  /** Of the film, from 0 to 1. */
  fraction: number;
  seconds: number;
  thumbnail: Thumbnail | undefined;
}

/** What the timeline shows of the moment under the pointer, once that has rested a little. */
export function usePreview() {
  const { deps, controls, panel, progress } = useControlBar();
  const [shown, setShown] = useState<Shown>();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  // The same function on each render: the effect below would otherwise run its cleanup after every
  // render and stop a timer that is still wanted.
  const cancel = useCallback(() => {
    clearTimeout(timer.current);
    timer.current = undefined;
  }, []);
  useEffect(() => cancel, [cancel]);

  return {
    shown,
    cancel,
    show(fraction: number) {
      const { pluginPreview, pluginRotate } = deps;
      const { duration } = progress.state;
      const hasThumbnails = pluginPreview?.hasPreview === true;
      if (IS_MOBILE || !(hasThumbnails || controls.showProgressTime)) return;
      // A fraction of an unknown or endless duration is no moment in the film.
      if (!Number.isFinite(duration) || pluginRotate?.outerRotate) return;
      const seconds = fraction * duration;
      const thumbnail = hasThumbnails ? pluginPreview.getImgByTime(seconds) : undefined;
      // Even with thumbnails there may be none for this moment; then the time must be allowed to
      // stand alone.
      if (!thumbnail && !controls.showProgressTime) return;
      const next = { fraction, seconds, thumbnail };
      if (shown) {
        setShown(next);
        panel.setFloatLayerId(FloatLayer.PREVIEW);
      } else
        timer.current ??= setTimeout(() => {
          // Emptied so that a later call can start a timer again, since `??=` leaves a pending one
          // alone.
          timer.current = undefined;
          setShown(next);
        }, SHOW_DELAY);
    },
    hide() {
      // A timer still running would bring the preview back after it was hidden.
      cancel();
      setShown(undefined);
      panel.closeLayer(FloatLayer.PREVIEW);
    },
  };
}

interface TimelinePreviewProps {
  shown: Shown | undefined;
  track: RefObject<HTMLElement | null>;
}

export function TimelinePreview({ shown, track }: TimelinePreviewProps) {
  const { progress } = useControlBar();
  const box = useRef<HTMLDivElement>(null);

  // Near the ends it stays over the track.
  useLayoutEffect(() => {
    if (!shown || !box.current || !track.current) return;
    const { offsetWidth } = box.current;
    const room = track.current.offsetWidth;
    // Centred on the pointer, then kept inside. With a track of 400 pixels and a box of 100, the
    // fraction 0.05 gives -30 and becomes 0, while 0.95 gives 330 and becomes 300.
    const left = room * shown.fraction - offsetWidth / 2;
    box.current.style.left = `${Math.max(0, Math.min(left, room - offsetWidth))}px`;
  }, [shown, track]);

  if (!shown) return null;
  const { thumbnail, seconds } = shown;
  const isLong = progress.state.duration >= 3600;
  return (
    <div
      ref={box}
      className={roles("preview")}
      style={
        thumbnail && { width: `${(thumbnail.w / thumbnail.h) * HEIGHT}em`, height: `${HEIGHT}em` }
      }
    >
      {thumbnail && <Cell {...thumbnail} />}
      <span className={roles("preview-time", !thumbnail && "preview-time-no-img")}>
        {clockText(seconds, isLong)}
      </span>
    </div>
  );
}

/** One picture of a sheet, brought to the height of the preview. */
function Cell({ url, x, y, w, h }: Thumbnail) {
  const picture = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    // The parent has the proportions of the picture, so the width alone gives the scale: a picture
    // 160 wide in a parent of 240 grows by 1.5.
    const width = picture.current?.parentElement?.clientWidth ?? w;
    if (picture.current) picture.current.style.transform = `scale(${width / w})`;
  }, [w]);
  // The sheet is moved left and up by the picture's offset, in the sheet's own pixels, because the
  // scaling comes afterwards. The quotes keep a bracket in the address from ending `url()`.
  return (
    <div
      ref={picture}
      className={roles("preview-img")}
      style={{
        width: w,
        height: h,
        backgroundPosition: `${-x}px ${-y}px`,
        backgroundImage: `url(${JSON.stringify(url)})`,
      }}
    />
  );
}
