import { PlayerPlugin } from "./player-plugin.ts";

/** The labels by which plugins look each other up. */
export const PluginLabel = {
  CONTROLS: "ControlsPlugin",
  I18N: "I18nPlugin",
  LOGGER: "LoggerPlugin",
  HOTKEY: "HotkeyPlugin",
  PLAY_INFO: "PlayInfoPlugin",
  ROTATE: "RotatePlugin",
  PREVIEW: "PreviewPlugin",
  MASK: "MaskPlugin",
  VR: "VRPlugin",
  DANMAKU: "DanmakuPlugin",
} as const;

export type PluginLabel = (typeof PluginLabel)[keyof typeof PluginLabel];

/** A base of plugins under one label. Who takes a known one extends the base below. */
export function pluginOf<Label extends string>(label: Label) {
  return class<Events extends object = Record<never, never>> extends PlayerPlugin<Events> {
    static readonly label: Label = label;
    /** Of all plugins that come with the player, for the log. */
    static readonly version: string = "1.1.0-alpha.0";

    getLabel(): string {
      return label;
    }
  };
}

export const ControlsPluginBase = pluginOf(PluginLabel.CONTROLS);
export const I18nPluginBase = pluginOf(PluginLabel.I18N);
export const HotkeyPluginBase = pluginOf(PluginLabel.HOTKEY);
export const PlayInfoPluginBase = pluginOf(PluginLabel.PLAY_INFO);
export const RotatePluginBase = pluginOf(PluginLabel.ROTATE);
export const PreviewPluginBase = pluginOf(PluginLabel.PREVIEW);
export const MaskPluginBase = pluginOf(PluginLabel.MASK);
export const VRPluginBase = pluginOf(PluginLabel.VR);
export const DanmakuPluginBase = pluginOf(PluginLabel.DANMAKU);

export class LoggerPluginBase extends pluginOf(PluginLabel.LOGGER) {
  addBizLog(_key: string, _value: unknown): void {}

  appendSummaryField(_key: string, _value: unknown): void {}
}
