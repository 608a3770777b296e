/*
 * Installs a panel with playback details over the player and offers buttons that open it.
 * Installation creates a hidden container, starts a PlaybackWatch and renders the React panel from
 * it, so data is gathered even while the panel is hidden. Visibility lives in the container's
 * display style alone. Buttons, the panel's close handler, the player's attribute and the page
 * address go through the isShow setter, which then tells the listeners and the button callbacks.
 * Options must be stored before afterInstall, which reads them to decide whether to open at once.
 */
import { createRoot, type Root } from "react-dom/client";
import { addPageStyles } from "../../base/page-styles.ts";
import { IS_MOBILE } from "../../base/platform.ts";
import { unmountSoon } from "../../base/unmount.ts";
import { CallbackList } from "../../plugin/callback-list.ts";
import { findText } from "../../plugin/find-text.ts";
import { PlayInfoPluginBase, PluginLabel } from "../../plugin/known-plugins.ts";
import { listen } from "../../plugin/listen.ts";
import { SlotBtnType, type SlotButton, SlotPos } from "../../plugin/slot-button.ts";
import type { WebPlayer } from "../../web-player.ts";
import css from "./play-info.css?inline";
import { PlayInfoProvider } from "./play-info-context.tsx";
import { PlayInfoPanel } from "./play-info-panel.tsx";
import { PlaybackWatch } from "./playback-watch.ts";

addPageStyles(css);

const TAG = "play-info-plugin";
const ICON =
  '<svg viewBox="-4 -4 32 32" fill="none" stroke="currentColor" stroke-width="1.7" stroke-linecap="round"><circle cx="12" cy="12" r="9"/><path d="M12 11v5.5M12 7.5v.01"/></svg>';

export interface PlayInfoOptions {
  /**
   * Off unless exactly true, and left out on mobile even then.
   */
  showInPlayBar?: boolean;
  /**
   * On unless exactly false, so leaving it out keeps the menu entry.
   */
  showInContextMenu?: boolean;
  svgRaw?: string;
  /** The panel opens in pages whose address contains it. */
  keyInUrl?: string;
}

interface PlayInfoEvents {
  "attribute:change": undefined;
}

/** A panel with all that is known of the current playback, for whoever looks into a fault. */
export class PlayInfoPlugin extends PlayInfoPluginBase<PlayInfoEvents> {
  private player: WebPlayer | undefined;
  private options: PlayInfoOptions = {};
  private container: HTMLElement | undefined;
  private root: Root | undefined;
  private watch: PlaybackWatch | undefined;
  private readonly shown = new CallbackList<boolean>();

  get dom(): HTMLElement | undefined {
    return this.container;
  }

  /**
   * Without a container this is false, so it can be read before installation and after removal.
   */
  get isShow(): boolean {
    return this.container !== undefined && this.container.style.display !== "none";
  }

  /**
   * Does nothing while there is no container. Otherwise listeners are told on each assignment,
   * also when the value stays the same.
   */
  set isShow(isShow: boolean) {
    if (!this.container) return;
    this.container.style.display = isShow ? "block" : "none";
    this.emit("attribute:change");
    this.shown.call(isShow);
  }

  /**
   * Builds new button objects on each read, but they share one callback list, so a change of
   * visibility reaches the menu entry and the bar button alike.
   */
  override get controlsSoltBtns(): SlotButton[] {
    const { showInContextMenu, showInPlayBar, svgRaw } = this.options;
    const getTitle = () => findText(this.player, PluginLabel.PLAY_INFO, "playInfo") || "视频信息";
    const button = {
      type: SlotBtnType.BTN,
      svgRaw: svgRaw || ICON,
      callback: this.shown,
      onClick: this.toggle,
    };
    const buttons: SlotButton[] = [];
    if (showInContextMenu !== false)
      buttons.push({
        ...button,
        role: "play-info-context-menu",
        slotPos: SlotPos.CONTEXT_MENU,
        getText: getTitle,
        getChecked: () => this.isShow,
      });
    if (showInPlayBar === true && !IS_MOBILE)
      buttons.push({
        ...button,
        role: "play-info-btn",
        slotPos: SlotPos.PLAY_BAR_RIGHT,
        getTips: getTitle,
      });
    return buttons;
  }

  override beforeInstall(player: WebPlayer, options: PlayInfoOptions = {}): void {
    this.player = player;
    this.options = options;
  }

  override afterInstall(player: WebPlayer): void {
    const container = player.createSubContainer();
    Object.assign(container.style, {
      display: "none",
      position: "absolute",
      top: "0",
      left: "0",
      overflowY: "auto",
      width: IS_MOBILE ? "100%" : "",
      maxHeight: IS_MOBILE ? "100%" : "calc(100% - 10px)",
      zIndex: "30",
    });
    // The player has a menu of its own.
    container.addEventListener("contextmenu", (event) => event.stopPropagation());
    this.container = container;
    // Created before the first render, because the panel takes it as a prop.
    this.watch = new PlaybackWatch(player);
    this.root = createRoot(container);
    this.root.render(
      <PlayInfoProvider player={player}>
        <PlayInfoPanel watch={this.watch} onClose={this.toggle} />
      </PlayInfoProvider>,
    );
    // Needs the container assigned above, since the isShow setter ignores calls without one.
    this.openAtStart(player);
    listen(player, {
      "attribute:change:showinfopanel": () => {
        this.isShow = Boolean(player.showInfoPanel);
      },
    });
  }

  override beforeUninstall(): void {
    this.shown.destroy();
  }

  override afterUninstall(player: WebPlayer): void {
    // The root and the watch end before the container leaves the player. Clearing the field
    // afterwards makes a late toggle harmless, because the setter then returns early.
    unmountSoon(this.root);
    this.watch?.stop();
    if (this.container) player.removeSubContainer(this.container);
    this.container = undefined;
    this.player = undefined;
    this.removeAllListeners();
  }

  private openAtStart(player: WebPlayer): void {
    const { showInfoPanel } = player;
    const { keyInUrl } = this.options;
    // An empty string is kept as the key, and as each address contains it, the panel then opens on
    // every page.
    const key = typeof keyInUrl === "string" ? keyInUrl : "vesk-player-web-play-info";
    // A boolean from the player wins over the address: with false the panel stays closed even
    // where the key is in the address.
    if (typeof showInfoPanel === "boolean") {
      this.isShow = showInfoPanel;
      player.logger.i(TAG, "set show by player:", showInfoPanel);
    } else if (location.href.includes(key)) {
      this.isShow = true;
      player.logger.i(TAG, "set show by url: true");
    }
  }

  /**
   * An arrow function keeps `this` when it is handed over as a bare onClick or onClose.
   */
  private readonly toggle = () => {
    this.isShow = !this.isShow;
  };
}
