/*
 * Turns the picture in quarters and mirrors it through inline styles, and offers buttons for this
 * in the context menu and the play bar. A click goes through the setter of innerRotate or
 * isMirror, which stores the new state, restyles the picture's elements in apply() and then calls
 * the callback list that the buttons carry. apply() runs again when the main container changes
 * size, because the style of a picture on its side depends on the container's proportions.
 * outerRotate works apart from this and styles the main container itself.
 */
import { StereoType } from "#player/base";
import { IS_MOBILE } from "../../base/platform.ts";
import { CallbackList } from "../../plugin/callback-list.ts";
import { findText } from "../../plugin/find-text.ts";
import { PluginLabel, RotatePluginBase } from "../../plugin/known-plugins.ts";
import { listen } from "../../plugin/listen.ts";
import { SlotBtnType, type SlotButton, SlotPos } from "../../plugin/slot-button.ts";
import type { WebPlayer } from "../../web-player.ts";
import { rotateIcons } from "./icons.ts";
import { type Angle, toAngle, turnPicture, turnPlayer } from "./turned-style.ts";

type Operation = keyof typeof rotateIcons;
/** On which devices a button shows. */
type Visibility = "always" | "mobile" | "pc";
/**
 * One word holds for all operations. A record sets them one by one, and an operation it leaves out
 * isn't shown.
 */
type Visibilities = Visibility | Partial<Record<Operation, Visibility>>;

/**
 * The degrees are added to innerRotate at each click. The text stands in when no text is found
 * under the key.
 */
const quarterTurns = {
  counterClockwise: {
    role: "rotate-counter-clockwise",
    textKey: "rotateCounterClockwise",
    text: "逆时针旋转画面",
    degrees: -90,
  },
  clockwise: {
    role: "rotate-clockwise",
    textKey: "rotateClockwise",
    text: "顺时针旋转画面",
    degrees: 90,
  },
};

export interface RotateOptions {
  showInContextMenu?: Visibilities;
  /**
   * Without it no button shows in the play bar, as the defaults name the context menu alone.
   */
  showInPlayBar?: Visibilities;
  svgRaw?: Partial<Record<Operation, string>>;
}

interface RotateEvents {
  "attribute:change": undefined;
}

/** Turns the picture in quarters and mirrors it; pages may also turn the whole player. */
export class RotatePlugin extends RotatePluginBase<RotateEvents> {
  private player: WebPlayer | undefined;
  /**
   * Values given by the page are laid over this in beforeInstall().
   */
  private options: RotateOptions = { showInContextMenu: "always" };
  private inner: Angle = 0;
  private outer: Angle = 0;
  private mirrored = false;
  /** Films to look around in aren't turned. */
  private isAround = false;
  private readonly turned = new CallbackList<boolean>();
  private readonly mirrorChanged = new CallbackList<boolean>();
  private readonly observer = new ResizeObserver(() => this.apply());

  override beforeInstall(player: WebPlayer, options: RotateOptions = {}): void {
    this.player = player;
    // Empty values are dropped first, so that an option passed as undefined doesn't wipe out the
    // default "always".
    const given = Object.entries(options).filter(([, value]) => value);
    // The merge goes one level deep: { mirror: "pc" } for the context menu replaces "always" as a
    // whole, and the quarter turns then leave that menu. The clone keeps later changes to the
    // page's own object out of here.
    this.options = { ...this.options, ...structuredClone(Object.fromEntries(given)) };
    // Here already: the control bar asks for the buttons as soon as another source comes.
    listen(player, {
      "attribute:change:src": () => {
        // Until its manifest tells otherwise, a new source counts as one that can be turned. Angle
        // and mirroring carry over to it.
        this.isAround = false;
      },
      manifestparsed: ({ stereoType }) => {
        this.isAround = stereoType === StereoType.V360;
        if (!this.isAround) return;
        // Set on the field, because the assignment to innerRotate below calls apply() for both.
        this.mirrored = false;
        this.innerRotate = 0;
      },
      videorendererchange: () => this.apply(),
    });
  }

  override afterInstall(player: WebPlayer): void {
    // An observer also reports once when it begins to observe, so apply() runs without waiting for
    // a first resize.
    if (player.mainContainer) this.observer.observe(player.mainContainer);
  }

  override beforeUninstall(): void {
    this.turned.destroy();
    this.mirrorChanged.destroy();
  }

  override afterUninstall(): void {
    this.observer.disconnect();
    this.removeAllListeners();
  }

  /** Degrees by which the picture is turned clockwise. What is no multiple of 90 changes nothing. */
  get innerRotate(): number {
    return this.inner;
  }

  set innerRotate(degrees: number) {
    // 450 comes to 90 and -90 to 270. For 45 there is no angle: the picture stays as it is, but
    // the event is still sent.
    const angle = toAngle(degrees);
    if (angle !== undefined) {
      this.inner = angle;
      this.apply();
    }
    this.emit("attribute:change");
    this.turned.call(degrees === 0);
  }

  /** The same for the whole player, which then covers the window. */
  get outerRotate(): number {
    return this.outer;
  }

  set outerRotate(degrees: number) {
    const angle = toAngle(degrees);
    if (angle !== undefined) {
      this.outer = angle;
      const { mainContainer } = this.player ?? {};
      // The angle 0 also writes 100vw and 100vh over the container's inline size. When its size
      // changes by this, the observer calls apply() for the picture.
      if (mainContainer) Object.assign(mainContainer.style, turnPlayer(angle));
    }
    this.emit("attribute:change");
  }

  get isMirror(): boolean {
    return this.mirrored;
  }

  set isMirror(isMirror: boolean) {
    this.mirrored = isMirror;
    this.apply();
    this.mirrorChanged.call(isMirror);
  }

  /**
   * Built anew at each reading, with up to three buttons per place. The list is empty for films to
   * look around in.
   */
  override get controlsSoltBtns(): SlotButton[] {
    if (this.isAround) return [];
    const places = [SlotPos.CONTEXT_MENU, SlotPos.PLAY_BAR_RIGHT];
    return places.flatMap((slotPos) => [
      ...this.turnButton(slotPos, "counterClockwise"),
      ...this.turnButton(slotPos, "clockwise"),
      ...this.mirrorButton(slotPos),
    ]);
  }

  /**
   * Gives one button or none, so that flatMap() above simply drops what isn't offered.
   */
  private turnButton(slotPos: SlotPos, operation: keyof typeof quarterTurns): SlotButton[] {
    if (!this.isOffered(slotPos, operation)) return [];
    const { role, textKey, text, degrees } = quarterTurns[operation];
    const getText = () => this.text(textKey) || text;
    const button = {
      ...this.button(slotPos, operation),
      callback: this.turned,
      getTips: getText,
      // A turn is an action and not a state, so the button never looks switched on.
      getChecked: () => false,
      onClick: () => {
        // Reads through the getter and writes through the setter, which keeps the sum in range:
        // 270 + 90 = 360 becomes 0, and 0 - 90 becomes 270.
        this.innerRotate += degrees;
      },
    };
    // In the play bar the text appears as a tip alone; the context menu gets it as a label too.
    if (slotPos !== SlotPos.CONTEXT_MENU) return [{ ...button, role: `${role}-btn` }];
    return [{ ...button, role: `${role}-context-menu`, getText }];
  }

  private mirrorButton(slotPos: SlotPos): SlotButton[] {
    if (!this.isOffered(slotPos, "mirror")) return [];
    const button = {
      ...this.button(slotPos, "mirror"),
      callback: this.mirrorChanged,
      onClick: () => {
        this.isMirror = !this.isMirror;
      },
    };
    const getTips = () => this.text("mirrorImage");
    if (slotPos !== SlotPos.CONTEXT_MENU) return [{ ...button, role: "mirror-btn", getTips }];
    const getText = () => getTips() || "镜像画面";
    // Unlike a quarter turn, mirroring is a state that the menu can show as checked.
    const getChecked = () => this.isMirror;
    return [{ ...button, role: "mirror-context-menu", getText, getChecked }];
  }

  private button(slotPos: SlotPos, operation: Operation) {
    // An empty string also falls back to the built-in icon.
    const svgRaw = this.options.svgRaw?.[operation] || rotateIcons[operation];
    return { type: SlotBtnType.BTN, slotPos, svgRaw };
  }

  private isOffered(slotPos: SlotPos, operation: Operation): boolean {
    const { showInContextMenu, showInPlayBar } = this.options;
    const shown = slotPos === SlotPos.CONTEXT_MENU ? showInContextMenu : showInPlayBar;
    // With { mirror: "pc" } on a desktop, "mirror" gives "pc" and is shown, while "clockwise"
    // gives undefined, which matches neither comparison below.
    const visibility = typeof shown === "object" ? shown[operation] : shown;
    const device = IS_MOBILE ? "mobile" : "pc";
    return visibility === "always" || visibility === device;
  }

  private text(key: string): string {
    return findText(this.player, PluginLabel.ROTATE, key);
  }

  /** To all that may show the picture. */
  private apply(): void {
    const { mainContainer, video, canvas, pirelDom } = this.player ?? {};
    // Without a video there is nothing to style yet. The angle and the mirroring stay in their
    // fields for the next call.
    if (!mainContainer || !video) return;
    // Its own size, which isn't the measured one while the whole player lies on its side.
    const { clientWidth: width, clientHeight: height } = mainContainer;
    // In a container of 640 by 360, an angle of 90 gives a width of 56.25% and a height of about
    // 177.78%. That is 360 by 640 before the turn, and just the container after it.
    const style = turnPicture(this.inner, this.mirrored, { width, height });
    for (const element of [canvas, video, pirelDom])
      if (element) Object.assign(element.style, style);
  }
}
