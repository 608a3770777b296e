export {
  globalAudioAtom,
  useAudioControls,
  useAudioProperty,
} from "./audio-preview/audio-state.ts";
export { copyTextMobile } from "./clipboard.ts";
export { isDesktopShell, WINDOW_HEIGHT } from "./desktop.ts";
export { type DownloadNotices, type Downloads, useDownload } from "./download/use-download.ts";
export type { ProgressStep, StepProgress } from "./jobs/progress-estimate.ts";
export { type Polling, type PollingOptions, usePolling } from "./jobs/use-polling.ts";
export { type ProcessProgress, useProcessProgress } from "./jobs/use-process-progress.ts";
export {
  device,
  getCssVariableColor,
  isBlinkBrowser,
  isChromeVersionGreaterThan84,
} from "./lib/device.ts";
export {
  dataURLtoBlob,
  dataURLtoFile,
  extractFileNameFromUrl,
  formatFileSize,
  isValidFileType,
} from "./lib/files.ts";
export {
  calcVideoFileDuration,
  getImageInfo,
  getSafeImageUrl,
  getVideoInfo,
  type ImageInfo,
  isVideo,
  type VideoInfo,
} from "./lib/media.ts";
export {
  DurationPreset,
  ImageProportionOptions,
  LanguageOptions,
  MaxVideoFileDuration,
  MaxVideoFileSize,
  PROJECT_NAME_MAX_LEN,
  ProportionOptions,
  parseRiskResult,
} from "./lib/options.ts";
export {
  convertToSystemTimezone,
  formatDuration,
  formatLocalDate,
  formatTimestamp,
  humanizeSecondWithPadding,
  secondToTime,
} from "./lib/time.ts";
export { type PlayStatus, SimpleControl } from "./media-controls/simple-control.tsx";
export { SimpleTimeline } from "./media-controls/simple-timeline.tsx";
export { useVolumeLevel, type VolumeLevelOptions } from "./media-controls/use-volume-level.ts";
export { VolumeSlider } from "./media-controls/volume-slider.tsx";
export { openWindowOrWarn } from "./open-window.ts";
export { initReporter, reporter } from "./reporter.ts";
export { generateUrl } from "./router/generate-url.ts";
export { Redirect, useCustomNavigate } from "./router/navigation.ts";
export * from "./router/paths.ts";
export * from "./service/index.ts";
export * from "./settings.ts";
export { SHORTCUT_ACTIONS, type ShortcutAction } from "./shortcuts/actions.ts";
export { registerShortcutHandler } from "./shortcuts/registry.ts";
export { useBlockShortCut, useShortcut } from "./shortcuts/use-shortcut.ts";
export { LoginBanner } from "./sign-in/banner/login-banner.tsx";
export { LStorage } from "./storage.ts";
export { accountInfoAtom, ltsPrepareResourceAtom, needRefreshListAtom, store } from "./store.ts";
export { type Theme, ThemeProvider, useTheme } from "./theme.tsx";
export { toast } from "./toast.ts";
export {
  isUploadCanceled,
  type StoredFile,
  type UploadOwner,
  uploadFile,
} from "./upload/upload-file.ts";
export {
  ImageUploader,
  type ImageUploaderHandle,
  type ImageUploaderProps,
  type UploadedImage,
} from "./upload-box/image-uploader.tsx";
export { UserInfo } from "./user-info.tsx";
export { WordmarkLogo } from "./wordmark-logo.tsx";
