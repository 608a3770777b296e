import { store } from "#app/store";
import { formatAudioInfo, formatSpriteInfo, type SpriteRecord } from "../model/draft-conversion.ts";
import { draftAtom, mediaOverviewAtom } from "./model.ts";

/** Gives the clips of the film their thumbnails and waveform as soon as the service has made them. */
export function showMediaOverview(sprite: SpriteRecord, waveformUrl?: string): void {
  const overview = {
    spriteInfo: formatSpriteInfo(sprite),
    audioInfo: formatAudioInfo(waveformUrl),
  };
  // Each answer of the service has them anew, mostly the same.
  if (JSON.stringify(overview) === JSON.stringify(store.get(mediaOverviewAtom))) return;
  store.set(mediaOverviewAtom, overview);
  store.set(draftAtom, ({ main }) => {
    for (const clip of main[0] ?? []) Object.assign(clip, overview);
  });
}
