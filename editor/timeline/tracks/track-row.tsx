import { memo } from "react";
import { lengthOf } from "../../model/film-time.ts";
import type { TrackClip } from "../../model/track-model.ts";
import { FilmStrip } from "../clips/film-strip.tsx";
import { type ClipPresses, isFramed, TimelineClip } from "../clips/timeline-clip.tsx";
import { FilmWaveform } from "./film-waveform.tsx";
import type { Row } from "./rows.ts";

interface TrackRowProps extends Row, ClipPresses {
  /** Pixels for each second. */
  scale: number;
  /** The stretch that is drawn, in pixels from the beginning of the timeline. */
  drawnFrom: number;
  drawnTo: number;
  /** Position of the selected clip; −1 for none. */
  selectedIndex: number;
  draggedIndex: number;
  trimmedIndex: number;
  /** The clip at `trimmedIndex`, as its dragged edge would leave it. */
  trimmedClip?: TrackClip;
}

/** One track: the clips that are in view. */
export const TrackRow = memo(function TrackRow({
  kind,
  trackIndex,
  clips,
  top,
  height,
  scale,
  drawnFrom,
  drawnTo,
  selectedIndex,
  draggedIndex,
  trimmedIndex,
  trimmedClip,
  ...presses
}: TrackRowProps) {
  const inView = clips.flatMap((stored, index) => {
    const clip = index === trimmedIndex && trimmedClip ? trimmedClip : stored;
    const { displayRange } = clip.base.base;
    const left = displayRange.startTime * scale;
    const width = lengthOf(displayRange) * scale;
    if (left > drawnTo || left + width < drawnFrom) return [];
    const from = Math.max(drawnFrom - left, 0);
    const to = Math.min(drawnTo - left, width);
    return { clip, index, from, to };
  });
  const [first] = clips;
  const waveformUrl = first && "audioInfo" in first && first.audioInfo?.audioWaveformUrl;
  const tabStop = inView.some(({ index }) => index === selectedIndex)
    ? selectedIndex
    : inView[0]?.index;
  const drawn = inView.filter(
    ({ clip, index }) => kind !== "main" || index === tabStop || isFramed(clip, scale),
  );
  const content = (
    <>
      {drawn.length < inView.length && (
        <FilmStrip
          clips={clips}
          trackIndex={trackIndex}
          drawnFrom={drawnFrom}
          drawnTo={drawnTo}
          scale={scale}
          pressClip={presses.pressClip}
        />
      )}
      {drawn.map(({ clip, index, from, to }) => (
        <TimelineClip
          key={clip.base.base.id}
          data={clip}
          trackType={kind}
          trackIndex={trackIndex}
          index={index}
          scale={scale}
          from={from}
          to={to}
          isSelected={index === selectedIndex}
          isDragged={index === draggedIndex}
          isTabStop={index === tabStop}
          {...presses}
        />
      ))}
      {waveformUrl && (
        <FilmWaveform
          url={waveformUrl}
          clips={clips}
          drawnFrom={drawnFrom}
          drawnTo={drawnTo}
          scale={scale}
        />
      )}
    </>
  );
  if (kind !== "main")
    return (
      <div style={{ top, height }} className="absolute left-0">
        {content}
      </div>
    );
  return (
    <>
      <div style={{ height: top }} />
      {/* The film stays in sight: the other rows are scrolled behind it. */}
      <div style={{ height }} className="sticky inset-y-0 z-2">
        {clips.length > 0 && (
          <div
            style={{ left: drawnFrom, width: drawnTo - drawnFrom }}
            className="absolute inset-y-0 bg-background"
          />
        )}
        {content}
      </div>
    </>
  );
});
