export { LiveShiftType } from "#player/base";
export type { WebPlayerHandle } from "./component/handle.ts";
export type { WebPlayerViewProps } from "./component/props.ts";
export { WebPlayerView } from "./component/web-player-view.tsx";
export { FullscreenType, PlayerErrorCode, SubContainerType } from "./enums.ts";
export {
  type FullscreenChange,
  type PlayerError,
  type PlayerEvent,
  type PlayerEventPayloads,
  PlayerEvents,
} from "./events.ts";
export type { BizData, LiveTime, PlayerSource, WebPlayerOptions } from "./options.ts";
export { IS_ANDROID, IS_IE, IS_IPAD, IS_IPHONE, IS_MOBILE } from "./platform.ts";
export { CallbackList } from "./plugin/callback-list.ts";
export * from "./plugin/known-plugins.ts";
export { PlayerPlugin, type Plugin, type PluginClass } from "./plugin/player-plugin.ts";
export type { PluginOptions } from "./plugin/registry.ts";
export { SlotBtnType, type SlotButton, type SlotChoice, SlotPos } from "./plugin/slot-button.ts";
export { WebPlayer } from "./web-player.ts";
