import { createRoot, type Root } from "react-dom/client";
import { addPageStyles } from "../base/page-styles.ts";
import { unmountSoon } from "../base/unmount.ts";
import { ControlsPluginBase } from "../plugin/known-plugins.ts";
import type { WebPlayer } from "../web-player.ts";
import { ControlsView } from "./bar/controls-view.tsx";
import { ControlsDeps, type ControlsPluginOptions } from "./base/deps.ts";
import { roles } from "./base/roles.ts";
import css from "./controls.css?inline";
import { ControlBar, ControlBarContext } from "./state/control-bar.ts";

addPageStyles(css);

/**
 * The player's own controls. They take the picture into their layout, and are there whether or not
 * the player's `controls` are on: off, they draw nothing.
 */
export class ControlsPlugin extends ControlsPluginBase {
  private player: WebPlayer | undefined;
  private deps: ControlsDeps | undefined;
  private container: HTMLElement | undefined;
  private root: Root | undefined;
  private bar: ControlBar | undefined;
  private sources = 0;

  override afterInstall(player: WebPlayer, options?: ControlsPluginOptions): void {
    this.player = player;
    this.deps = new ControlsDeps(player, options);
    this.container = player.createSubContainer();
    this.container.className = roles("controls");
    this.root = createRoot(this.container);
    player.on("attribute:change:src", this.startAnew);
    this.render();
  }

  override beforeUninstall(player: WebPlayer): void {
    player.off("attribute:change:src", this.startAnew);
    this.bar?.destroy();
    unmountSoon(this.root);
  }

  override afterUninstall(player: WebPlayer): void {
    if (this.container) player.removeSubContainer(this.container);
  }

  /** Each source begins with the state of a new player. */
  private readonly startAnew = () => {
    // The film plays on only while it stays in the page.
    const { mainContainer, videoLayer } = this.player ?? {};
    if (videoLayer) mainContainer?.append(videoLayer);
    this.render();
  };

  private render(): void {
    const { deps, container } = this;
    if (!deps || !container) return;
    this.bar?.destroy();
    this.bar = new ControlBar(deps, container);
    this.root?.render(
      <ControlBarContext key={this.sources++} value={this.bar}>
        <ControlsView />
      </ControlBarContext>,
    );
  }
}
