/** How the page drives the preview. Times are seconds. */
export interface PreviewPlayerHandle {
  seek(time: number): void;
  play(): void;
  pause(): void;
  /** Volumes from 0 to 1 by asset id. */
  updateVolume(volumes: Record<string, number>): void;
  isReady: boolean;
}
