/** On the outermost element, where pages find the control bar. */
export const ROOT_CLASS = "_controls_azwg4_1";

/** The classes of the control bar, as `controls.css` has them. */
type ControlsRole =
  | ("video-area" | "bottom-controls" | "bottom-controls-bg")
  | ("sending-area" | "sending-area-controls" | "disabled" | "closed")
  | ("button-panel" | "button-panel-left" | "button-panel-right" | "button-panel-center")
  | ("panel-button-margins-left" | "panel-button-wrapper" | "panel-button-text")
  | ("panel-button-icon" | "panel-button-icon-plugin" | "panel-button-tip")
  | ("panel-button-tip-low-pos" | "text" | "tooltip" | "tooltip-low-pos")
  | ("live-shift" | "live-shift-chips" | "live-shift-button")
  | ("current-time-display" | "time-remaining-display" | "timeline" | "thumb" | "thumb-drag")
  | ("segmented-track" | "segment-background" | "segment-highlight-before")
  | ("segment-highlight-after" | "segmented-vertical-track" | "segment-vertical-background")
  | ("segment-vertical-highlight-before" | "segment-vertical-highlight-after" | "thumb-vertical")
  | ("preview" | "preview-img" | "preview-time" | "preview-time-no-img")
  | ("overflow" | "overflow-item" | "overflow-content" | "overflow-checkbox")
  | ("context-menu" | "context-menu-list" | "context-menu-item")
  | ("context-menu-label" | "context-menu-checkbox")
  | ("bottom-popup-layer" | "bottom-popup-layer-low-pos" | "panel-playback-list" | "playback-rate")
  | ("panel-volume-wrapper" | "volume-text")
  | ("error-alert" | "error-icon" | "error-title" | "error-message")
  | ("error-retry" | "error-retry-icon")
  | ("loading" | "loading-spinner-frame" | "spinner" | "vesk-layer" | "spinner-mask-1")
  | ("spinner-mask-2" | "loading-spinner-mask-1-bg" | "loading-spinner-mask-2-bg");

/** The class names of all roles that apply. */
export function roles(...names: (ControlsRole | false | undefined)[]): string {
  // A name that is false or undefined becomes an empty array, which `flatMap` drops, so callers
  // can write conditions in place: `roles("text", isOff && "disabled")` gives "vesk-text
  // vesk-disabled" if `isOff` is true and "vesk-text" if it is false, without a stray space. Order
  // and repeated names are kept, and if no name applies the result is an empty string. The prefix
  // is added here and nowhere in `ControlsRole`, so a role is passed without it, while selectors
  // need it, as in ".vesk-loading".
  return names.flatMap((name) => (name ? `vesk-${name}` : [])).join(" ");
}
