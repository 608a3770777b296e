import { findText } from "../../plugin/find-text.ts";
import { PluginLabel } from "../../plugin/known-plugins.ts";
import type { Plugin } from "../../plugin/plugin.ts";
import type { WebPlayer } from "../../web-player.ts";
import { DanmakuControlsPos } from "./enums.ts";
import { type ControlsText, DEFAULT_CONTROLS_TEXTS } from "./texts.ts";

/** What a page may set, under the plugin's label among the player's `plugins`. */
export interface ControlsPluginOptions {
  danmakuControlsPos?: DanmakuControlsPos;
  danmakuControlsPosFullscreen?: DanmakuControlsPos;
  /** The row of buttons under the timeline; on unless false, as `showTime`. */
  showBottomButtonBar?: boolean;
  showTime?: boolean;
  /** Follows the source unless it is set. */
  showProgress?: boolean;
  showNext?: boolean;
  showPrev?: boolean;
  /** On unless false, as the next three. */
  showWindowFullScreen?: boolean;
  showPlaybackRate?: boolean;
  showContextMenu?: boolean;
  /** Qualities and sound tracks. */
  showLevel?: boolean;
  /** The time over the timeline, also where there are no thumbnails. */
  showProgressTime?: boolean;
  /** Seeks while the timeline is dragged, rather than at its end. */
  seekMode?: "onDragChange" | string;
  stateChange?(change: { type: "controlsVisibility"; value: boolean }): void;
}

export interface ControlsOptions
  extends Omit<ControlsPluginOptions, "danmakuControlsPos" | "danmakuControlsPosFullscreen"> {
  danmakuControls: DanmakuControlsPos;
  danmakuControlsFull: DanmakuControlsPos;
  showBottomButtonBar: boolean;
  showTime: boolean;
}

/** Turns the player with the window around it. */
interface RotatePlugin {
  /** Degrees: 0, 90, 180 or 270. */
  readonly outerRotate: number;
}

interface PreviewPlugin {
  readonly hasPreview: boolean;
  getImgByTime(seconds: number): Thumbnail | undefined;
}

/** A cell of a sprite picture, in pixels. */
export interface Thumbnail {
  url: string;
  x: number;
  y: number;
  w: number;
  h: number;
}

/** A view in all directions; both angles in radians. */
interface VrPlugin {
  readonly active: boolean;
  xAxis: number;
  yAxis: number;
}

interface DanmakuPlugin {
  getControlPanelDom(): HTMLElement | undefined;
}

/** What all parts of the control bar work with: the player, the texts and the other plugins. */
export class ControlsDeps {
  readonly pluginRotate: RotatePlugin | undefined;
  readonly pluginPreview: PreviewPlugin | undefined;
  readonly pluginVr: VrPlugin | undefined;
  readonly pluginDanmaku: DanmakuPlugin | undefined;
  readonly options: ControlsOptions;

  constructor(
    readonly player: WebPlayer,
    given: ControlsPluginOptions = {},
  ) {
    const find = (label: string) => player.getPluginInstance(label);
    const rotate = find(PluginLabel.ROTATE);
    const preview = find(PluginLabel.PREVIEW);
    const vr = find(PluginLabel.VR);
    const danmaku = find(PluginLabel.DANMAKU);
    if (has<RotatePlugin>(rotate, "outerRotate")) this.pluginRotate = rotate;
    if (has<PreviewPlugin>(preview, "getImgByTime")) this.pluginPreview = preview;
    if (has<VrPlugin>(vr, "active")) this.pluginVr = vr;
    if (has<DanmakuPlugin>(danmaku, "getControlPanelDom")) this.pluginDanmaku = danmaku;

    const { danmakuControlsPos, danmakuControlsPosFullscreen, ...options } = given;
    const hasDanmaku = this.pluginDanmaku !== undefined;
    this.options = {
      ...options,
      danmakuControls: (hasDanmaku && danmakuControlsPos) || DanmakuControlsPos.NONE,
      danmakuControlsFull:
        (hasDanmaku && danmakuControlsPosFullscreen) || DanmakuControlsPos.PLAY_BAR,
      showBottomButtonBar: options.showBottomButtonBar !== false,
      showTime: options.showTime !== false,
    };
  }

  /** In the language of the page, where a dictionary has it. */
  readonly text = (key: ControlsText): string =>
    findText(this.player, PluginLabel.CONTROLS, key) || DEFAULT_CONTROLS_TEXTS[key];
}

/** Anybody may register a plugin under a known label. */
function has<Known extends object>(
  plugin: Plugin | undefined,
  member: keyof Known & string,
): plugin is Plugin & Known {
  return plugin !== undefined && member in plugin;
}
