/** How the engine draws, for those who bring a brush of their own. It runs without a browser. */

export { readDraft } from "../scene/read-draft.ts";
export { buildScene, type PictureAsset, type Scene, type SourceAsset } from "../scene/scene.ts";
export * from "./brush.ts";
export { Compositor } from "./compositor.ts";
export * from "./text-pictures.ts";
