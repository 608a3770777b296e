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
export { BLACK_BG, BrandBackground } from "./lib/pictures.ts";
export {
  convertToSystemTimezone,
  formatDuration,
  formatLocalDate,
  formatTimestamp,
  humanizeSecondWithPadding,
  secondToTime,
} from "./lib/time.ts";
export { initReporter, reporter } from "./reporter.ts";
export * from "./service/index.ts";
export * from "./settings.ts";
export { LStorage } from "./storage.ts";
export { accountInfoAtom, ltsPrepareResourceAtom, needRefreshListAtom, store } from "./store.ts";
export { toast } from "./toast.ts";
