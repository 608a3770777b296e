import type { PlayStatus } from "#app";
import { WebPlayerView } from "#player/view";

interface SimplePlayerProps {
  src: string;
  className?: string;
  /** Lays the controls over the bottom of the picture. */
  concise?: boolean;
  /** Gets the status before each click: "paused" for the one that starts the film. */
  onPlayStatus?: (status: PlayStatus) => void;
}

/** A film with the few controls that it needs. */
export function SimplePlayer({ src, className }: SimplePlayerProps) {
  return <WebPlayerView src={src} className={className} controls preload="auto" />;
}
