/*
 * Shows media controls, upload boxes and the wordmark in several variants each, as components
 * without props that are offered under their headings. The media controls share one state held
 * here, so that using one of them shows in the others; the other two sections hold none.
 */
import { useState } from "react";
import { cn } from "#ui";
import { type PlayStatus, SimpleControl } from "../media-controls/simple-control.tsx";
import { SimpleTimeline } from "../media-controls/simple-timeline.tsx";
import { VolumeSlider } from "../media-controls/volume-slider.tsx";
import { ImageUploader } from "../upload-box/image-uploader.tsx";
import { WordmarkLogo } from "../wordmark-logo.tsx";

const DURATION = 95;

function MediaControls() {
  // Only a seek changes the time: pressing play switches the status, and the position stays at 30
  // of 95.
  const [currentTime, seek] = useState(30);
  const [status, setStatus] = useState<PlayStatus>("paused");
  const [volume, setVolume] = useState(1);
  const control = {
    currentTime,
    duration: DURATION,
    status,
    // Every status other than "paused" leads back to "paused".
    onPlayPause: () => setStatus(status === "paused" ? "playing" : "paused"),
  };
  return (
    <div className="grid grid-cols-2 items-center gap-x-8 gap-y-6">
      {(["dark", "light"] as const).map((theme) => (
        <div
          key={theme}
          // The light one lies over a film in either theme.
          className={cn("rounded-lg p-4", theme === "light" ? "dark bg-black" : "bg-neutral-1")}
        >
          <SimpleControl {...control} onVolumeChange={setVolume} />
          <SimpleTimeline theme={theme} {...control} onSeek={seek} />
        </div>
      ))}
      <SimpleControl {...control} showVolumeSlider />
      <VolumeSlider value={volume} onChange={setVolume} showNumber />
    </div>
  );
}

/**
 * Drawn inline, so the box with a picture needs no request. The colours are names because a "#"
 * would begin the fragment of the address.
 */
const picture =
  "data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg' width='320' height='180'><rect width='320' height='180' fill='teal'/><circle cx='160' cy='90' r='60' fill='gold'/></svg>";

/**
 * Side by side: empty with a hint, filled and deletable, invalid, and concise. The grid gives each
 * box the same height, which makes them comparable.
 */
function UploadBoxes() {
  return (
    <div className="grid grid-cols-4 gap-6 *:h-45">
      <ImageUploader scene="ai_tools" hint="JPG, PNG or WebP up to 10 MB" />
      <ImageUploader scene="ai_tools" src={picture} canDelete />
      <ImageUploader scene="ai_tools" invalid />
      <ImageUploader scene="ai_tools" concise />
    </div>
  );
}

function Wordmark() {
  return (
    <div className="self-start rounded-lg bg-black p-6">
      <WordmarkLogo title="Lumora" />
    </div>
  );
}

/** What the kit page shows of the widgets that need more of the application than texts. */
export const kitSections = {
  "Media controls": MediaControls,
  "Upload boxes": UploadBoxes,
  Wordmark,
};
