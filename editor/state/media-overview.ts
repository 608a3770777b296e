import type { SpriteRecord } from "../model/draft-conversion.ts";
import { toCome } from "../to-come.ts";

/**
 * Gives the clips of the film their thumbnails and waveform, which come after the project is opened. No
 * step is recorded, and no Undo takes them away.
 */
export function showMediaOverview(sprite: SpriteRecord, waveformUrl?: string): void {
  toCome(sprite, waveformUrl);
}
