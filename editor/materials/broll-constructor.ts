import type { SoundItem } from "#app/contract";
import type { RawMaterial } from "../model/raw-material.ts";
import type { TrackKind } from "../model/track-model.ts";

/** Makes material for clips of what a search has found. */
export const BrollConstructor = {
  /** Ids of different searches may be the same. */
  getMaterialIdWithPrefix: (id: string, trackType: TrackKind) => `${trackType}_${id}`,

  createRawMaterialFromInternal({
    asset_id,
    name,
    url_path: url,
    duration,
  }: SoundItem): RawMaterial {
    return {
      duration,
      width: 0,
      height: 0,
      materialId: BrollConstructor.getMaterialIdWithPrefix(asset_id, "audio"),
      previewHls: { url },
      audioInfo: { url },
      mediaType: "MATERIAL_TYPE_AUDIO",
      materialName: name,
      volume: 1,
    };
  },
};
