/**
 * What a player can do besides playing: each plugin is registered with `WebPlayer.register` and works
 * through the player's public side alone. What a page needs for a plugin of its own is here as well.
 */

export { SubContainerType } from "../base/enums.ts";
export type { ControlsPluginOptions } from "../controls/base/deps.ts";
export { DanmakuControlsPos } from "../controls/base/enums.ts";
export { CONTROLS_LANG_DICT } from "../controls/base/texts.ts";
export { ControlsPlugin } from "../controls/controls-plugin.tsx";
export { CallbackList } from "../plugin/callback-list.ts";
export * from "../plugin/known-plugins.ts";
export { PlayerPlugin } from "../plugin/player-plugin.ts";
export { SlotBtnType, type SlotButton, SlotPos } from "../plugin/slot-button.ts";
export { type AlphaVideoOptions, AlphaVideoPlugin } from "./alpha/alpha-video-plugin.ts";
export { PixelRatio } from "./alpha/canvas.ts";
export { HotkeyEvent, type HotkeyOptions, HotkeyPlugin } from "./hotkey/hotkey-plugin.ts";
export { type LoggerOptions, LoggerPlugin } from "./logger/logger-plugin.ts";
export { type PlayInfoOptions, PlayInfoPlugin } from "./play-info/play-info-plugin.tsx";
export { PrefetchPlugin } from "./prefetch/prefetch-plugin.ts";
export { PreviewPlugin } from "./preview/preview-plugin.ts";
export { type RotateOptions, RotatePlugin } from "./rotate/rotate-plugin.ts";
export type { SourceLineList } from "./source-lines/source-line.ts";
export { MultiLinePlugin } from "./source-lines/source-lines-plugin.ts";
export { type Dictionary, type I18nOptions, I18nPlugin } from "./texts/i18n-plugin.ts";
export { type WatermarkOptions, WatermarkPlugin } from "./watermark/watermark-plugin.ts";
