/*
 * Sets up a player with one plugin in the page for a browser test, and clears it away when the
 * test ends.
 */
import { expect, onTestFinished } from "vitest";
import type { WebPlayerOptions } from "../base/options.ts";
import type { Plugin, PluginClass } from "../plugin/plugin.ts";
import { WebPlayer } from "../web-player.ts";

/** A player of 640 by 360 with one plugin, until the test ends. */
export function showPlayer<Installed extends Plugin>(
  Class: PluginClass & (new () => Installed),
  options: WebPlayerOptions = {},
  /** Finishes the container before the player is made on it. */
  prepare: (container: HTMLElement) => void = () => {},
): { player: WebPlayer; plugin: Installed; container: HTMLElement } {
  const container = document.createElement("div");
  Object.assign(container.style, { width: "640px", height: "360px" });
  document.body.append(container);
  // The container is already in the document with its size, so changes made here take effect
  // before the player first measures it.
  prepare(container);
  // Registered only while the constructor runs, so that players made later in the same page don't
  // get this plugin as well.
  WebPlayer.register(Class);
  const player = new WebPlayer(container, options);
  WebPlayer.deregister(Class);
  // Runs after failed tests too. A test may have destroyed the player itself, in which case
  // destroy() is called a second time here.
  onTestFinished(() => {
    player.destroy();
    container.remove();
  });
  const isOurs = (plugin: Plugin): plugin is Installed => plugin instanceof Class;
  const plugin = player.getAllPlugins().find(isOurs);
  // The fallback throws, so callers get a plugin and needn't check for undefined.
  return { player, container, plugin: plugin ?? expect.unreachable("The plugin isn't installed") };
}
