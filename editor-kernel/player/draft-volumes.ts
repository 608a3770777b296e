import type { BMVideoProjectModel } from "#draft";

/** What the draft's clips with sound have in common. */
interface SoundingAsset {
  volume?: number;
  base?: { id?: number };
}

export function isVolume(value: number): boolean {
  return value >= 0 && value <= 1;
}

/** Every clip and sound of the draft. */
export function soundingAssets(draft: BMVideoProjectModel): SoundingAsset[] {
  const { trackAssets = [], subTrackAssets = [], audioAssets = [] } = draft;
  return [...trackAssets, ...subTrackAssets, ...audioAssets].flatMap(({ base }) => base ?? []);
}
