import { isRecord } from "#player/base";
import { PlayerEvents } from "../../base/events.ts";
import { IS_MOBILE } from "../../base/platform.ts";
import { CallbackList } from "../../plugin/callback-list.ts";
import { pluginOf } from "../../plugin/known-plugins.ts";
import { SlotBtnType, type SlotButton, SlotPos } from "../../plugin/slot-button.ts";
import type { WebPlayer } from "../../web-player.ts";
import { isSourceLineList, type SourceLine, type SourceLineList } from "./source-line.ts";

const INVALID_LIST = { code: -1001, message: "src list error" };

/** Lets the viewer choose among sources with the same content. It never changes lines by itself. */
export class MultiLinePlugin extends pluginOf("MultiLinePlugin") {
  private player: WebPlayer | undefined;
  private lines: SourceLine[] = [];
  private startIndex: number | undefined;
  private selected = 0;
  /** For the control bar. It reads the choice anew with every source, so nobody calls it. */
  private readonly callback = new CallbackList<boolean>();

  override get controlsSoltBtns(): SlotButton[] {
    // A list that was refused is offered all the same, but for what is no line.
    const lines = Array.isArray(this.lines) ? this.lines : [];
    const leftOut = lines.slice(0, this.selected).filter((line) => !isRecord(line));
    const button = {
      type: SlotBtnType.LIST,
      role: "multi-line-list-btn",
      selected: this.selected - leftOut.length,
      callback: this.callback,
      list: lines.flatMap((line, index) => {
        if (!isRecord(line)) return [];
        const { label } = line;
        const getText = () => (typeof label === "function" ? label() : label);
        return { getText, onClick: () => this.selectLine(index) };
      }),
    };
    const places = IS_MOBILE
      ? [SlotPos.CONTEXT_MENU]
      : [SlotPos.CONTEXT_MENU, SlotPos.PLAY_BAR_RIGHT];
    return places.map((slotPos) => ({ ...button, slotPos }));
  }

  override afterInstall(player: WebPlayer, options?: SourceLineList): void {
    this.player = player;
    if (options) this.setSrcList(options);
  }

  override beforeUninstall(): void {
    this.player = undefined;
    this.callback.destroy();
    this.removeAllListeners();
  }

  selectLine(index: number): void {
    this.switchTo(index, () => true);
  }

  /** Starts at the selected line, and plays it when the player starts by itself. */
  setSrcList(lines?: SourceLineList): void {
    const { player } = this;
    if (!lines) {
      if (player) player.src = "";
      return;
    }
    if (lines.selected !== undefined) this.startIndex = lines.selected;
    if (lines.list) this.lines = lines.list;
    if (!player) return;
    if (isSourceLineList(lines)) this.switchTo(this.startIndex ?? 0, () => player.autoplay);
    // Later, so that those who listen right after the player is made hear of it.
    else setTimeout(() => player.emit(PlayerEvents.ERROR, INVALID_LIST));
  }

  private switchTo(index: number, mayPlay: () => boolean): void {
    this.selected = index;
    if (!this.player || this.lines.length === 0) return;
    // Of several choices in one task the last one decides.
    setTimeout(() => {
      const { player } = this;
      if (!player) return;
      player.src = this.lines[index]?.src || "";
      if (mayPlay()) player.play();
    });
  }
}
