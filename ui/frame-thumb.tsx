/*
 * Draws the frame-shaped slider thumb, as a single icon for the light theme and as two stacked
 * ones otherwise.
 */
import { QIconComponent } from "./icon.tsx";

/** A frame-shaped thumb for a slider that moves along the frames of a video. */
export function Thumb({ theme }: { theme?: string }) {
  if (theme === "light") {
    return (
      <span className="block text-foreground transition-colors duration-200 hover:text-foreground-secondary">
        <QIconComponent name="lumora_common_system_frame" size={22} />
      </span>
    );
  }
  // The inner icon is 20 wide and starts 1 pixel in, which leaves an even rim of 1 pixel within
  // the 22. The named group turns both white together.
  return (
    <span className="group/frame relative block text-foreground-tertiary transition-colors duration-200 hover:text-white">
      <QIconComponent name="lumora_common_system_frame" size={22} />
      <span className="absolute top-px left-px text-neutral-5 transition-colors duration-200 group-hover/frame:text-white">
        <QIconComponent name="lumora_common_system_frame" size={20} />
      </span>
    </span>
  );
}
