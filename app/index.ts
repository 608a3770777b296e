export { copyTextMobile } from "./clipboard.ts";
export { isDesktopShell, WINDOW_HEIGHT } from "./desktop.ts";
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
export { initReporter, reporter } from "./reporter.ts";
export { generateUrl } from "./router/generate-url.ts";
export { Redirect, useCustomNavigate } from "./router/navigation.ts";
export * from "./router/paths.ts";
export * from "./service/index.ts";
export * from "./settings.ts";
export { LoginBanner } from "./sign-in/banner/login-banner.tsx";
export { LStorage } from "./storage.ts";
export { accountInfoAtom, ltsPrepareResourceAtom, needRefreshListAtom, store } from "./store.ts";
export { type Theme, ThemeProvider, useTheme } from "./theme.tsx";
export { toast } from "./toast.ts";
export { UserInfo } from "./user-info.tsx";
