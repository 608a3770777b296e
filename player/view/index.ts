/**
 * A player that behaves like a media element inside a container of the page.
 *
 *   base/ -> plugin/, engine/ -> `WebPlayer` -> component/ (the player in React)
 *
 * `engine/` plays the source, `plugin/` says what plugins are and finds them. `controls/` and `plugins/`
 * hold those that come with the player. They have a door of their own, `plugins/index.ts`: a page that
 * registers none doesn't load them.
 */

export { LiveShiftType } from "#player/base";
export { FullscreenType, PlayerErrorCode, SubContainerType } from "./base/enums.ts";
export {
  type FullscreenChange,
  type PlayerError,
  type PlayerEvent,
  type PlayerEventPayloads,
  PlayerEvents,
} from "./base/events.ts";
export type { BizData, LiveTime, PlayerSource, WebPlayerOptions } from "./base/options.ts";
export { IS_ANDROID, IS_IE, IS_IPAD, IS_IPHONE, IS_MOBILE } from "./base/platform.ts";
export type { WebPlayerHandle } from "./component/handle.ts";
export type { WebPlayerViewProps } from "./component/props.ts";
export { WebPlayerView } from "./component/web-player-view.tsx";
export { CallbackList } from "./plugin/callback-list.ts";
export * from "./plugin/known-plugins.ts";
export { PlayerPlugin, type Plugin, type PluginClass } from "./plugin/player-plugin.ts";
export type { PluginOptions } from "./plugin/registry.ts";
export { SlotBtnType, type SlotButton, type SlotChoice, SlotPos } from "./plugin/slot-button.ts";
export { WebPlayer } from "./web-player.ts";
