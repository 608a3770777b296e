import type { MaterialType } from "../transcript/model/broll-indicator.ts";

/** Found material, ready to become a clip. */
export interface RawMaterial {
  /** In seconds. */
  duration: number;
  /** In pixels; 0 for sounds. */
  width: number;
  height: number;
  materialId: string;
  /** Where it is played from: an address, or the name of a file in the engine's memory. */
  previewHls: { url: string };
  audioInfo?: { url: string };
  mediaType: MaterialType;
  materialName: string;
  volume?: number;
}

/** Material for a word of the transcript. */
export interface BrollMaterial extends RawMaterial {
  /** Key of the word. */
  wordId: string;
}
