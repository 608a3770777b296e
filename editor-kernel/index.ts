export { BMVideoProjectModel, Color, PaddingAreaOptionsType } from "#draft";
export { BMVideoAudioAssetBuilder } from "./draft/builders/audio-asset.ts";
export { setBuilderMediaStreamUrl } from "./draft/builders/common.ts";
export { BMVideoAnimatedSubAssetBuilder } from "./draft/builders/sticker-asset.ts";
export { BMCompTextAssetBuilder } from "./draft/builders/text-asset.ts";
export { BMVideoTrackAssetBuilder } from "./draft/builders/track-asset.ts";
export type { BlockmereModule } from "./engine/binding.ts";
export type { FetchObserver } from "./engine/downloads.ts";
export { setEngineSource } from "./engine/engine-source.ts";
export { BlockmereInitOptionDefault } from "./engine/init-options.ts";
export { BlockmereInit, GetGlobalBlockmereInstance } from "./engine/startup.ts";
export { dropFilmAhead, readFilmAhead } from "./media/film-ahead.ts";
export { PlaybackState, type PlaybackStats } from "./player/playback-stats.ts";
export {
  createPreviewPlayer,
  type PreviewPlayerImpl,
  type PreviewPlayerOptions,
} from "./player/preview-player.ts";
export { KEvents } from "./vocabulary/events.ts";
