/*
 * Keeps the page-wide list of plugin classes and, for one player, the instances made from it.
 * `register` and `deregister` alter the shared list, `initialize` turns it into instances, and the
 * hook methods then walk those instances in order. Later changes to the list don't reach instances
 * that a player already has. Errors in constructors and hooks are caught plugin by plugin and
 * logged.
 */
import type { PlayerEmitter } from "../base/events.ts";
import { packageLogger } from "../base/log.ts";
import type { PluginOptions } from "../base/options.ts";
import { redact } from "../base/redact.ts";
import { isInstanceOfPlugin, type Plugin, type PluginClass } from "./plugin.ts";

const TAG = "pluginBase";

/** The plugins of one player. Which there are is settled for the whole page. */
export class PluginBase {
  private static readonly plugins: PluginClass[] = [];

  private readonly instances: Plugin[] = [];

  /** For players made afterwards. A class with the same label is replaced in its place. */
  static register(plugin: PluginClass, position = "append"): void {
    const { label, version } = plugin;
    packageLogger.i(TAG, "register", label, version);
    if (!label) packageLogger.i(TAG, "register plugin label is empty.");
    const index = PluginBase.plugins.findIndex((other) => other.label === label);
    // Replacing keeps the old index, so `position` counts only for a new label.
    if (index >= 0) {
      packageLogger.i(TAG, `register plugin label: ${label} exists.`);
      PluginBase.plugins[index] = plugin;
    } else if (position === "append") PluginBase.plugins.push(plugin);
    else PluginBase.plugins.unshift(plugin);
  }

  static deregister(plugin: string | PluginClass): void {
    const label = typeof plugin === "string" ? plugin : plugin.label;
    packageLogger.i(TAG, "deregister", label);
    // A string matches by label, a class by identity: a class that was replaced under its label no
    // longer matches and is just logged.
    const index = PluginBase.plugins.findIndex((other) =>
      typeof plugin === "string" ? other.label === plugin : other === plugin,
    );
    if (index >= 0) PluginBase.plugins.splice(index, 1);
    else packageLogger.i(TAG, `${label} plugin unregistered`);
  }

  initialize(options: PluginOptions = {}): void {
    for (const Class of PluginBase.plugins) {
      try {
        const { label, version, isSupported } = Class;
        // Only a literal `false` under the label switches a plugin off; a missing entry doesn't.
        if (options[label] === false) continue;
        if (isSupported === false) {
          const reason = "The current browser does not support this plugin.";
          packageLogger.i(TAG, `initialize ${label}, ${version}. ${reason}`);
          continue;
        }
        packageLogger.i(TAG, "initialize", label, version, redact(options));
        const instance: unknown = new Class();
        // Checked at run time, since the types can't vouch for a class that plain script
        // registers; an object without the hooks is logged and dropped.
        if (isInstanceOfPlugin(instance)) this.instances.push(instance);
        else packageLogger.e(TAG, `plugin type error: ${instance}`);
      } catch (error) {
        packageLogger.e(TAG, "plugin initialize error", error);
      }
    }
  }

  beforeInstallPlugins(player: PlayerEmitter, options?: PluginOptions): void {
    this.install("beforeInstall", player, options);
  }

  afterInstallPlugins(player: PlayerEmitter, options?: PluginOptions): void {
    this.install("afterInstall", player, options);
  }

  beforeUninstallPlugins(player: PlayerEmitter): void {
    this.uninstall("beforeUninstall", player);
  }

  afterUninstallPlugins(player: PlayerEmitter): void {
    this.uninstall("afterUninstall", player);
    // Emptied after the hooks, so plugins can still find each other during `afterUninstall`. This
    // also empties the array that `getAllPlugins` gave out.
    this.instances.length = 0;
  }

  getPlugin(label: string): Plugin | undefined {
    return this.instances.find((plugin) => plugin.getLabel() === label);
  }

  /** In the order of registration. */
  getAllPlugins(): Plugin[] {
    return this.instances;
  }

  /** The failure of one plugin stops neither the player nor the others. */
  private install(
    hook: "beforeInstall" | "afterInstall",
    player: PlayerEmitter,
    options: PluginOptions = {},
  ): void {
    for (const plugin of this.instances) {
      try {
        const label = plugin.getLabel();
        packageLogger.i(TAG, `${hook}Plugins`, redact(options), label);
        const own = options[label];
        // With `{ MaskPlugin: true }` the hook gets `undefined`; with `{ MaskPlugin: { size: 2 }
        // }` it gets the inner object.
        const isRecord = typeof own === "object" && own !== null;
        plugin[hook](player, isRecord ? own : undefined);
      } catch (error) {
        packageLogger.e(TAG, `${hook}Plugins error`, error);
      }
    }
  }

  private uninstall(hook: "beforeUninstall" | "afterUninstall", player: PlayerEmitter): void {
    for (const plugin of this.instances) {
      try {
        packageLogger.i(TAG, `${hook}Plugins`, plugin.getLabel());
        plugin[hook](player);
      } catch (error) {
        packageLogger.e(TAG, `plugin ${hook} error`, error);
      }
    }
  }
}
