export {
  globalAudioAtom,
  useAudioControls,
  useAudioProperty,
} from "./audio-preview/audio-state.ts";
export { WINDOW_HEIGHT } from "./desktop.ts";
export { useDownload } from "./download/use-download.ts";
export type { ProgressStep } from "./jobs/progress-estimate.ts";
export { usePolling } from "./jobs/use-polling.ts";
export { useProcessProgress } from "./jobs/use-process-progress.ts";
export { device, getCssVariableColor, isChromeVersionGreaterThan84 } from "./lib/device.ts";
export {
  dataURLtoFile,
  extractFileNameFromUrl,
  formatFileSize,
  isValidFileType,
  mediaTypeOf,
} from "./lib/files.ts";
export { isUserBusy } from "./lib/is-user-busy.ts";
export {
  calcVideoFileDuration,
  getImageInfo,
  getVideoInfo,
  hasTooManyPixels,
  isVideo,
  releaseVideo,
  seekVideo,
} from "./lib/media.ts";
export * from "./lib/options.ts";
export * from "./lib/time.ts";
export { useInView } from "./lib/use-in-view.ts";
export { useLatest } from "./lib/use-latest.ts";
export { whenFree } from "./lib/when-free.ts";
export { loadOnUse } from "./load-on-use.tsx";
export { keepPageStill } from "./media-controls/keep-page-still.ts";
export { type PlayStatus, SimpleControl } from "./media-controls/simple-control.tsx";
export { SimpleTimeline } from "./media-controls/simple-timeline.tsx";
export { useVolume, type VolumeOptions } from "./media-controls/use-volume.ts";
export { VolumeSlider } from "./media-controls/volume-slider.tsx";
export { openWindowOrWarn } from "./open-window.ts";
export { reporter } from "./reporter/reporter.ts";
export { Redirect, useCustomNavigate } from "./router/navigation.ts";
export {
  assetsPath,
  DEFAULT_INDEX,
  homePath,
  marketingVideoPath,
  smartingSlicingPath,
} from "./router/paths.ts";
export * from "./service/index.ts";
export { COMMUNITY_LINKS, CONTENT_URL, WEBSITE_URL } from "./settings.ts";
export { SHORTCUT_ACTIONS } from "./shortcuts/actions.ts";
export { registerShortcutHandler, setShortcutBlocked } from "./shortcuts/registry.ts";
export { useBlockShortCut, useShortcut } from "./shortcuts/use-shortcut.ts";
export { LoginBanner } from "./sign-in/banner/login-banner.tsx";
export { LStorage } from "./storage.ts";
export { accountInfoAtom, needRefreshListAtom } from "./store.ts";
export { toast } from "./toast.ts";
export { uploadFailure } from "./upload/upload-failure.ts";
export { type UploadOwner, uploadFile } from "./upload/upload-file.ts";
export { newUploadId, type UploadItem } from "./upload/upload-item.ts";
export { UploadQueue } from "./upload/upload-queue.ts";
export { useSingleUpload } from "./upload/use-single-upload.ts";
export {
  ImageUploader,
  type ImageUploaderHandle,
} from "./upload-box/image-uploader.tsx";
export { fetchPicture } from "./upload-box/picture-sources.ts";
export { useFileDrop } from "./upload-box/use-file-drop.ts";
export { type PictureWay, usePictureSources } from "./upload-box/use-picture-sources.ts";
export { useOpenPage } from "./use-open-page.ts";
export { UserInfo } from "./user-info.tsx";
export { WordmarkLogo } from "./wordmark-logo.tsx";
