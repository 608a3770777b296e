/*
 * Dresses the shared timeline for a card, with the light theme and a frame-shaped thumb.
 */
import { SimpleTimeline } from "#app";
import { QIconComponent } from "#ui";

interface PreviewSeekBarProps {
  /** In seconds. */
  currentTime: number;
  /** In seconds. */
  duration: number;
  onSeek: (time: number) => void;
}

/** The place in a film that plays in a card. */
export function PreviewSeekBar(props: PreviewSeekBarProps) {
  return <SimpleTimeline {...props} theme="light" thumb={<FrameThumb />} />;
}

/**
 * Two copies of one icon make a rim: 15 by 21 pixels set 1 pixel in from the corner of 17 by 23
 * leaves 1 pixel on each side. On hover the inner one turns white as well.
 */
function FrameThumb() {
  return (
    <span className="group/frame relative block h-5.75 w-4.25 text-white">
      <QIconComponent name="lumora_common_system_frame" style={{ width: 17, height: 23 }} />
      <QIconComponent
        name="lumora_common_system_frame"
        className="absolute top-px left-px text-brand group-hover/frame:text-white"
        style={{ width: 15, height: 21 }}
      />
    </span>
  );
}
