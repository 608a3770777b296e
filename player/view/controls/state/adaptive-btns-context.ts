import { IS_MOBILE } from "../../base/platform.ts";
import { listen } from "../../plugin/listen.ts";
import { SlotBtnType, SlotPos } from "../../plugin/slot-button.ts";
import type { ControlsDeps } from "../base/deps.ts";
import { ContextMenuItemId } from "../base/enums.ts";
import { ControlsText } from "../base/texts.ts";
import { isInPictureInPicture, togglePictureInPicture } from "./picture-in-picture.ts";
import { type OfferedButton, readButton, readSlotButtons } from "./slot-buttons.ts";
import { Store } from "./store.ts";

const TAG = "adaptive-btns-context";

export interface MenuItem {
  id: string;
  name: string;
  isChecked: boolean;
  handle(): void;
  /** The choices of a list. */
  children?: MenuItem[];
}

interface Menus {
  contextMenuItems: MenuItem[];
  overflowItems: MenuItem[];
}

interface PluginEntry {
  item: MenuItem;
  /** Lists only fit the overflow menu. */
  isInContextMenu: boolean;
}

/** The entries of the right-click menu, and of the menu that phones have in the play bar. */
export class AdaptiveBtnsContext extends Store<Menus> {
  private readonly entries: PluginEntry[] = [];
  private readonly removals: (() => void)[];
  /** Only what has an end can begin anew. */
  private isLoopOffered = false;
  private isInPictureInPicture: boolean;

  constructor(private readonly deps: ControlsDeps) {
    super({ contextMenuItems: [], overflowItems: [] });
    const { player } = deps;
    player.logger.i(TAG, "init");
    this.isInPictureInPicture = isInPictureInPicture(player);
    const publish = () => this.publish();
    this.removals = [
      listen(player, {
        "attribute:change:src": () => this.offerLoop(false),
        "attribute:change:loop": publish,
        "attribute:change:disablepictureinpicture": publish,
        report: (report) => {
          if (report.type === "mediaInfo" && !report.value.isLive) this.offerLoop(true);
        },
        enterpictureinpicture: () => this.followPictureInPicture(true),
        leavepictureinpicture: () => this.followPictureInPicture(false),
      }),
    ];
    for (const button of readSlotButtons(player)) this.addEntry(button);
    this.publish();
  }

  destroy(): void {
    for (const remove of this.removals) remove();
  }

  private offerLoop(isOffered: boolean): void {
    this.isLoopOffered = isOffered;
    this.publish();
  }

  private followPictureInPicture(isIn: boolean): void {
    this.isInPictureInPicture = isIn;
    this.publish();
  }

  private publish(): void {
    const { player, text } = this.deps;
    const version: MenuItem = {
      ...{ id: ContextMenuItemId.VERSION, name: player.packVersion, isChecked: false },
      handle() {},
    };
    const loop: MenuItem = {
      ...{ id: ContextMenuItemId.LOOP, name: text(ControlsText.LOOP), isChecked: player.loop },
      handle() {
        player.loop = !player.loop;
      },
    };
    const isIn = this.isInPictureInPicture;
    const pictureInPicture: MenuItem = {
      id: ContextMenuItemId.PIP,
      name: text(isIn ? ControlsText.EXIT_PICTURE_IN_PICTURE : ControlsText.PICTURE_IN_PICTURE),
      isChecked: isIn,
      handle: () => void togglePictureInPicture(player),
    };
    const canLeavePage =
      !IS_MOBILE && player.isPictureInPictureAvailable() && !player.disablePictureInPicture;
    const shared = canLeavePage ? [pictureInPicture] : [];
    const forContextMenu = this.entries.filter(({ isInContextMenu }) => isInContextMenu);
    this.update({
      contextMenuItems: [
        version,
        ...(this.isLoopOffered ? [loop] : []),
        ...shared,
        ...forContextMenu.map(({ item }) => item),
      ],
      overflowItems: [...shared, ...this.entries.map(({ item }) => item)],
    });
  }

  private addEntry(button: OfferedButton): void {
    const { plugin, index, slot } = button;
    const item = toItem(button);
    if (slot.slotPos !== SlotPos.CONTEXT_MENU || !item) return;
    const entry: PluginEntry = { item, isInContextMenu: slot.type === SlotBtnType.BTN };
    this.entries.push(entry);
    const follow = () => {
      const isChecked = readButton(this.deps.player, plugin, slot, index)?.isChecked ?? false;
      entry.item = { ...entry.item, isChecked };
      this.publish();
    };
    slot.callback?.add(follow);
    this.removals.push(() => slot.callback?.remove(follow));
  }
}

function toItem({ plugin, index, slot, text, isChecked, choices }: OfferedButton) {
  if (text === undefined) return undefined;
  const label = plugin.getLabel();
  const item: MenuItem = {
    ...{ id: `${label}-${index}`, name: text, isChecked },
    handle: () => slot.onClick?.(),
  };
  if (slot.type === SlotBtnType.BTN) return item;
  const children = choices.map(({ val, label: name, onClick }) => ({
    ...{ id: `${label}-${val}`, name, isChecked: slot.selected === val, handle: onClick },
  }));
  return { ...item, handle() {}, children };
}
