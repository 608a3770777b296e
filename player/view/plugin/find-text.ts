import { PluginLabel } from "./known-plugins.ts";
import type { Plugin } from "./plugin.ts";

interface PluginFinder {
  getPluginInstance(label: string): Plugin | undefined;
}

interface Dictionary {
  text(label: string, key: string): string;
}

/** A plugin's text in the language of the page; empty where no dictionary has it. */
export function findText(player: PluginFinder | undefined, label: string, key: string): string {
  const plugin = player?.getPluginInstance(PluginLabel.I18N);
  return isDictionary(plugin) ? plugin.text(label, key) : "";
}

function isDictionary(plugin: Plugin | undefined): plugin is Plugin & Dictionary {
  return plugin !== undefined && "text" in plugin && typeof plugin.text === "function";
}
