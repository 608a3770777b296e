/*
 * Draws samples as an SVG path scaled to the measured size of its element. A ResizeObserver writes
 * the size into state, and each change of size or samples computes the path anew.
 */
import { useEffect, useRef, useState } from "react";
import type { Samples } from "./playback-info.ts";

/** A curve that fills its box, from 0 to the largest sample. */
export function Sparkline({ samples }: { samples: Samples }) {
  const box = useRef<SVGSVGElement>(null);
  const [size, setSize] = useState({ width: 0, height: 0 });

  useEffect(() => {
    const observer = new ResizeObserver(([entry]) => entry && setSize(entry.contentRect));
    if (box.current) observer.observe(box.current);
    return () => observer.disconnect();
  }, []);

  return (
    <svg ref={box} className="vesk-play-info-svg" aria-hidden="true">
      <path d={drawSamples(samples, size)} fill="none" stroke="#fff" strokeWidth={1} />
    </svg>
  );
}

function drawSamples(samples: Samples, { width, height }: { width: number; height: number }) {
  // With zeros alone the divisor would be 0, so 1 takes its place and the line runs along the
  // bottom.
  const largest = Math.max(...samples) || 1;
  const points = samples.map((sample, index) => {
    // Leaves 1 px free above and below for the stroke. At height 30 with a largest sample of 200,
    // the sample 200 lies at y = 1, 50 at 22 and 0 at 29.
    const y = ((height - 2) * (largest - sample)) / largest + 1;
    return `${(index * width) / samples.length} ${y}`;
  });
  return `M${points.join("L")}`;
}
