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
export { FullscreenType, PlayerErrorCode } from "./base/enums.ts";
export { PlayerEvents } from "./base/events.ts";
export type { WebPlayerOptions } from "./base/options.ts";
export type { WebPlayerHandle } from "./component/handle.ts";
export { WebPlayerView, type WebPlayerViewProps } from "./component/web-player-view.tsx";
export { WebPlayer } from "./web-player.ts";
