export { BMVideoProjectModel, Color, PaddingAreaOptionsType } from "#editor-kernel/contract";
export { BMVideoAudioAssetBuilder } from "./draft/builders/audioAsset.ts";
export { setBuilderMediaStreamUrl } from "./draft/builders/common.ts";
export { BMVideoAnimatedSubAssetBuilder } from "./draft/builders/stickerAsset.ts";
export { BMCompTextAssetBuilder } from "./draft/builders/textAsset.ts";
export { BMVideoTrackAssetBuilder } from "./draft/builders/trackAsset.ts";
export { BMModelConstants } from "./draft/constants.ts";
export { ModelUtility } from "./draft/modelUtility.ts";
export type { BlockmereModule } from "./engine/binding.ts";
export type { FetchObserver } from "./engine/downloads.ts";
export { setEngineSource } from "./engine/engineSource.ts";
export { BlockmereInitOptionDefault } from "./engine/initOptions.ts";
export { BlockmereInit, GetGlobalBlockmereInstance } from "./engine/startup.ts";
export { PlaybackState, type PlaybackStats } from "./player/playbackStats.ts";
export {
  createPreviewPlayer,
  type PreviewPlayerImpl,
  type PreviewPlayerOptions,
} from "./player/previewPlayer.ts";
export { KEvents } from "./vocabulary/events.ts";
