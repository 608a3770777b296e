export { BMVideoProjectModel, Color, PaddingAreaOptionsType } from "#editor-kernel/contract";
export { BMModelConstants } from "./draft/constants.ts";
export { ModelUtility } from "./draft/modelUtility.ts";
export type { BlockmereModule } from "./engine/binding.ts";
export type { FetchObserver } from "./engine/downloads.ts";
export { BlockmereInitOptionDefault } from "./engine/initOptions.ts";
export { BlockmereInit, GetGlobalBlockmereInstance, setEngineSource } from "./engine/startup.ts";
export { PlaybackState, type PlaybackStats } from "./player/playbackStats.ts";
export {
  createPreviewPlayer,
  type PreviewPlayerImpl,
  type PreviewPlayerOptions,
} from "./player/previewPlayer.ts";
export { BLOCKMERE_WASM_NAME, WORKER_BUNDLE_NAME } from "./vocabulary/engineFiles.ts";
export { KEvents } from "./vocabulary/events.ts";
