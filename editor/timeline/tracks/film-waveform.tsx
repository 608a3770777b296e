import { useQuery } from "@tanstack/react-query";
import { useLayoutEffect, useRef, useState } from "react";
import { getCssVariableColor } from "#app";
import { store } from "#app/store";
import type { TrackClip } from "../../model/track-model.ts";
import { hasPictureAtom } from "../../state/playback.ts";
import { drawWaveform, type Waveform } from "../clips/draw-waveform.ts";
import { ROW_MARGIN, WAVEFORM_HEIGHT } from "../scale/sizes.ts";

/** Milliseconds without a picture, after which the waveform is read all the same. */
const PATIENCE = 5000;

interface FilmWaveformProps {
  url: string;
  clips: readonly TrackClip[];
  /** The stretch that is drawn, in pixels from the beginning of the timeline. */
  drawnFrom: number;
  drawnTo: number;
  /** Pixels for each second. */
  scale: number;
}

/**
 * The sound of the film below its pictures: each clip has that of the part that it shows. They share one
 * canvas, since hundreds of them would slow down every frame.
 */
export function FilmWaveform({ url, clips, drawnFrom, drawnTo, scale }: FilmWaveformProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const [colour] = useState(() => getCssVariableColor("--theme-purple"));
  const { data } = useQuery({
    queryKey: ["waveform", url],
    queryFn: ({ signal }) => fetchWaveform(url, signal),
    staleTime: Number.POSITIVE_INFINITY,
  });

  useLayoutEffect(() => {
    const context = canvas.current?.getContext("2d");
    if (!data || !context) return;
    context.fillStyle = colour;
    const parts = clips.flatMap(({ type, base }) => {
      const { displayRange, clipRange } = base.base;
      const clipLeft = displayRange.startTime * scale;
      const left = Math.max(clipLeft, drawnFrom);
      const width = Math.min(displayRange.endTime * scale, drawnTo) - left;
      const filmLeft = clipRange.startTime * scale + left - clipLeft;
      return type === "video" && width > 0 ? { left: left - drawnFrom, width, filmLeft } : [];
    });
    drawWaveform(data, context, parts, scale);
  }, [data, colour, clips, drawnFrom, drawnTo, scale]);

  return (
    <canvas
      ref={canvas}
      width={drawnTo - drawnFrom}
      height={WAVEFORM_HEIGHT}
      style={{ left: drawnFrom, bottom: ROW_MARGIN }}
      className="pointer-events-none absolute max-w-none"
    />
  );
}

/** The waveform of a long film takes a while to read, which would hold up the first picture. */
async function pictureShown(): Promise<void> {
  if (store.get(hasPictureAtom)) return;
  await new Promise<void>((resolve) => {
    const timer = setTimeout(end, PATIENCE);
    const unsubscribe = store.sub(hasPictureAtom, end);
    function end() {
      clearTimeout(timer);
      unsubscribe();
      resolve();
    }
  });
}

async function fetchWaveform(url: string, signal: AbortSignal): Promise<Waveform> {
  await pictureShown();
  const answer = await fetch(url, { signal });
  if (!answer.ok) throw new Error(`The waveform can't be had: ${answer.status}`);
  return answer.json();
}
