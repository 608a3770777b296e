import { useQuery } from "@tanstack/react-query";
import { useLayoutEffect, useRef } from "react";
import { WAVEFORM_HEIGHT } from "../sizes.ts";
import { drawWaveform, type Waveform } from "./draw-waveform.ts";

interface ClipWaveformProps {
  url: string;
  /** The drawn part, in pixels from the clip's left edge. */
  from: number;
  to: number;
  /** Pixels of the film that lie before the clip. */
  sourceStart: number;
  /** Pixels for each second. */
  scale: number;
}

/** The sound of the part of the film that the clip shows. Empty until it is there. */
export function ClipWaveform({ url, from, to, sourceStart, scale }: ClipWaveformProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  // Many clips share the film, and its waveform never changes.
  const { data } = useQuery({
    queryKey: ["waveform", url],
    queryFn: ({ signal }) => fetchWaveform(url, signal),
    staleTime: Number.POSITIVE_INFINITY,
  });

  const width = Math.ceil(to - from);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a canvas that takes another width is empty
  useLayoutEffect(() => {
    if (data && canvas.current) drawWaveform(data, canvas.current, sourceStart + from, scale);
  }, [data, sourceStart, from, scale, width]);

  return (
    <canvas
      ref={canvas}
      width={width}
      height={WAVEFORM_HEIGHT}
      style={{ left: from }}
      className="absolute bottom-0 text-theme-purple"
    />
  );
}

async function fetchWaveform(url: string, signal: AbortSignal): Promise<Waveform> {
  const answer = await fetch(url, { signal });
  if (!answer.ok) throw new Error(`The waveform can't be had: ${answer.status}`);
  return answer.json();
}
