/*
 * Builds menu entries from the player's loop and picture-in-picture state and from the slot
 * buttons of plugins. The getters make new entries at each reading, so a tick is right for that
 * moment only. The store keeps the little that the getters can't ask the player for, and a counter
 * that changes when something outside the store did. `destroy` has to run, as the player and the
 * plugins hold callbacks until then.
 */
import { IS_MOBILE } from "../../base/platform.ts";
import { Store } from "../../base/store.ts";
import { listen } from "../../plugin/listen.ts";
import { SlotBtnType, SlotPos } from "../../plugin/slot-button.ts";
import type { ControlsDeps } from "../base/deps.ts";
import { ContextMenuItemId } from "../base/enums.ts";
import { ControlsText } from "../base/texts.ts";
import { isInPictureInPicture, togglePictureInPicture } from "./picture-in-picture.ts";
import { readSlotButtons, type SlotEntry } from "./slot-buttons.ts";

const TAG = "adaptive-btns-context";

/**
 * An entry with `children` does nothing by itself: its choices carry the handlers.
 */
export interface MenuItem {
  id: string;
  name: string;
  isChecked: boolean;
  handle(): void;
  /** The choices of a list. */
  children?: MenuItem[];
}

interface MenuState {
  /** Only what has an end can begin anew. */
  isLoopOffered: boolean;
  isInPictureInPicture: boolean;
  /** Counts what player and plugins tell of entries whose state is their own. */
  changes: number;
}

/**
 * The entries of the right-click menu, and of the menu that phones have in the play bar. They are
 * read when they are shown: the plugin that has their texts may be installed last.
 */
export class AdaptiveBtnsContext extends Store<MenuState> {
  private readonly removals: (() => void)[];

  constructor(private readonly deps: ControlsDeps) {
    const { player } = deps;
    super({
      isLoopOffered: false,
      isInPictureInPicture: isInPictureInPicture(player),
      changes: 0,
    });
    player.logger.i(TAG, "init");
    // The number itself means nothing. Loop, the ban on picture-in-picture and the plugins' ticks
    // are not in this state, so without a new count the store would have no change to tell of.
    const readAgain = () => this.update({ changes: this.state.changes + 1 });
    this.removals = [
      listen(player, {
        "attribute:change:src": () => this.update({ isLoopOffered: false }),
        "attribute:change:loop": readAgain,
        "attribute:change:disablepictureinpicture": readAgain,
        // The offer waits for the report of each source, since a change of `src` takes it back.
        report: (report) => {
          if (report.type === "mediaInfo" && !report.value.isLive)
            this.update({ isLoopOffered: true });
        },
        enterpictureinpicture: () => this.update({ isInPictureInPicture: true }),
        leavepictureinpicture: () => this.update({ isInPictureInPicture: false }),
      }),
      ...readSlotButtons(player).map(({ slot: { callback } }) => {
        // The same function has to be given to `add` and `remove`, so `readAgain` is made once and
        // kept.
        callback?.add(readAgain);
        return () => callback?.remove(readAgain);
      }),
    ];
  }

  destroy(): void {
    for (const remove of this.removals) remove();
  }

  get contextMenuItems(): MenuItem[] {
    const { player, text } = this.deps;
    const version: MenuItem = {
      id: ContextMenuItemId.VERSION,
      name: player.packVersion,
      isChecked: false,
      handle() {},
    };
    const loop: MenuItem = {
      id: ContextMenuItemId.LOOP,
      name: text(ControlsText.LOOP),
      isChecked: player.loop,
      // The tick is not changed here: the player's loop event raises the counter, and the next
      // reading gives a new entry.
      handle() {
        player.loop = !player.loop;
      },
    };
    return [
      version,
      ...(this.state.isLoopOffered ? [loop] : []),
      ...this.pictureInPicture,
      // Lists only fit the overflow menu.
      ...this.pluginItems.filter(({ children }) => !children),
    ];
  }

  get overflowItems(): MenuItem[] {
    return [...this.pictureInPicture, ...this.pluginItems];
  }

  /** Nothing where the film can't leave the page. */
  private get pictureInPicture(): MenuItem[] {
    const { player, text } = this.deps;
    // Asked at each reading, because `disablePictureInPicture` can change while the film is open.
    if (IS_MOBILE || !player.isPictureInPictureAvailable() || player.disablePictureInPicture)
      return [];
    const isIn = this.state.isInPictureInPicture;
    return [
      {
        id: ContextMenuItemId.PIP,
        name: text(isIn ? ControlsText.EXIT_PICTURE_IN_PICTURE : ControlsText.PICTURE_IN_PICTURE),
        isChecked: isIn,
        handle: () => void togglePictureInPicture(player),
      },
    ];
  }

  private get pluginItems(): MenuItem[] {
    // `flatMap` drops the buttons for which `toItem` has no entry.
    return readSlotButtons(this.deps.player)
      .filter(({ slot }) => slot.slotPos === SlotPos.CONTEXT_MENU)
      .flatMap((button) => toItem(button) ?? []);
  }
}

function toItem({ plugin, index, slot, text, isChecked, choices }: SlotEntry) {
  // A button without a text yet is left out, and is tried again at the next reading.
  if (text === undefined) return undefined;
  const label = plugin.getLabel();
  const item: MenuItem = {
    id: `${label}-${index}`,
    name: text,
    isChecked,
    handle: () => slot.onClick?.(),
  };
  // A plain button ends here, and its choices are not looked at. Another type becomes a list, with
  // a tick on the choice whose `val` is the slot's `selected`.
  if (slot.type === SlotBtnType.BTN) return item;
  const children = choices.map(({ val, label: name, onClick }) => ({
    id: `${label}-${val}`,
    name,
    isChecked: slot.selected === val,
    handle: onClick,
  }));
  return { ...item, handle() {}, children };
}
