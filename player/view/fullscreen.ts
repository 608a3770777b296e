/*
 * Switches an element between its place in the page and a large view, and reports changes through
 * `onChange`. Both ways in save the element's inline style first, and both ways out put it back.
 * Filling the window is done and reported at once. For the system's fullscreen the browser is only
 * asked, and `onSystemChange` reports once its event comes.
 */
import type { Logger } from "#logging";
import { FullscreenType } from "./base/enums.ts";
import type { FullscreenChange } from "./base/events.ts";
import { IS_IE, IS_IPAD, IS_IPHONE } from "./base/platform.ts";

const TAG = "fullscreen";

/** Older browsers know fullscreen under names of their own. */
const requestNames = [
  "requestFullscreen",
  "mozRequestFullscreen",
  "mozRequestFullScreen",
  "webkitRequestFullscreen",
  "webkitRequestFullScreen",
  "msRequestFullscreen",
];
const availableNames = [
  "requestFullscreen",
  "webkitRequestFullscreen",
  "msRequestFullscreen",
  "mozRequestFullscreen",
];
const exitNames = [
  "exitFullscreen",
  "webkitCancelFullScreen",
  "mozCancelFullScreen",
  "msExitFullscreen",
];
/**
 * Some of these hold a boolean, others the shown element or null, so `isFullScreen` asks only
 * whether one is truthy.
 */
const stateNames = [
  "fullscreen",
  "fullscreenElement",
  "isFullScreen",
  "webkitIsFullScreen",
  "mozFullScreen",
  "msFullscreenElement",
];

const NO_SCROLL = "vesk-player-disable-scroll";

const changedStyles = [
  "position",
  "backgroundColor",
  "width",
  "height",
  "top",
  "left",
  "zIndex",
] as const;

type SavedStyle = Partial<Record<(typeof changedStyles)[number], string>>;

/**
 * Shows an element in the system's fullscreen, or restyles it to fill the window. Without a type the
 * system's is meant, where there is one.
 */
export class FullscreenController {
  /**
   * Aborting its signal takes both document listeners off at once.
   */
  private readonly listening = new AbortController();
  private readonly isSystemPreferred = exitNames.some((name) => name in document) && !IS_IPHONE;
  private element: HTMLElement | undefined;
  private savedStyle: SavedStyle | undefined;
  private isWindowFilled = false;

  constructor(
    private readonly logger: Logger,
    private readonly onChange: (change: FullscreenChange) => void,
  ) {
    const prefix = "onfullscreenchange" in document ? "" : "webkit";
    const { signal } = this.listening;
    for (const event of ["fullscreenchange", "fullscreenerror"])
      document.addEventListener(prefix + event, () => this.onSystemChange(), { signal });
  }

  requestFull(element: HTMLElement, type?: FullscreenType): void {
    const isSystem = type ? type === FullscreenType.SYSTEM : this.isSystemPreferred;
    if (isSystem) this.requestFullscreen(element);
    else this.requestFillWindow(element);
  }

  exitFull(type?: FullscreenType): void {
    // Without a type, what is on now decides: the system's mode if the document shows one, else
    // the filled window.
    const isSystem = type ? type === FullscreenType.SYSTEM : this.isFullScreen();
    if (isSystem) this.exitFullscreen();
    else this.exitFillWindow();
  }

  isFull(type?: FullscreenType): boolean {
    if (type === FullscreenType.SYSTEM) return this.isFullScreen();
    if (type === FullscreenType.WINDOW) return this.isFillWindow();
    return this.isFullScreen() || this.isFillWindow();
  }

  isFullscreenAvailable(type?: FullscreenType): boolean {
    return type === FullscreenType.WINDOW || availableNames.some((name) => name in document.body);
  }

  requestFullscreen(element: HTMLElement): void {
    this.takeElement(element);
    if (IS_IE || IS_IPAD) cover(element);
    // The document tells whether it worked.
    Promise.resolve(callFirst(element, requestNames)).catch((reason) =>
      this.logger.e(TAG, "fullscreen refused", reason),
    );
  }

  exitFullscreen(): void {
    // Has to come before `element` is cleared, since it writes to that element. The browser's
    // event later runs it again, which then touches no style.
    this.restoreStyle();
    this.element = undefined;
    Promise.resolve(callFirst(document, exitNames)).catch((reason) =>
      this.logger.e(TAG, "fullscreen can't be left", reason),
    );
  }

  /** Also when another element of the page is shown. */
  isFullScreen(): boolean {
    return stateNames.some((name) => Boolean(Reflect.get(document, name)));
  }

  requestFillWindow(element: HTMLElement): void {
    this.takeElement(element);
    cover(element);
    Object.assign(element.style, { position: "fixed", left: "0", top: "0", zIndex: "99999" });
    document.body.classList.add(NO_SCROLL);
    this.isWindowFilled = true;
    this.onChange({ type: FullscreenType.WINDOW, isFull: true });
  }

  exitFillWindow(): void {
    // Needs `element` too, so the reference is dropped only afterwards.
    this.leaveWindow();
    this.element = undefined;
    this.onChange({ type: FullscreenType.WINDOW, isFull: false });
  }

  isFillWindow(): boolean {
    return this.isWindowFilled;
  }

  /** A player that goes while it is shown large gives container and page back as they were. */
  destroy(): void {
    this.listening.abort();
    // A saved style means that an element is still restyled; without one, the page's class is left
    // alone.
    if (this.savedStyle) this.leaveWindow();
  }

  /** Any change, a refusal too, ends the other mode. */
  private onSystemChange(): void {
    this.logger.i(TAG, "_onFullscreenChange", this.isFull());
    const isFull = this.isFullScreen();
    this.isWindowFilled = false;
    // Only leaving restores the style. On entering, the saved one is kept for the way back.
    if (!isFull) this.leaveWindow();
    this.onChange({ type: FullscreenType.SYSTEM, isFull });
  }

  private leaveWindow(): void {
    this.isWindowFilled = false;
    this.restoreStyle();
    document.body.classList.remove(NO_SCROLL);
  }

  private takeElement(element: HTMLElement): void {
    this.element = element;
    // Only the first take saves. Going from a filled window to the system's fullscreen, a width of
    // `640px` stays saved, where a second save would keep the `100%` set by `cover`.
    this.savedStyle ??= Object.fromEntries(
      changedStyles.map((name) => [name, element.style[name]]),
    );
  }

  private restoreStyle(): void {
    if (this.element) Object.assign(this.element.style, this.savedStyle);
    this.savedStyle = undefined;
  }
}

function cover({ style }: HTMLElement): void {
  style.width = "100%";
  style.height = "100%";
  // A background colour set on the element itself wins over black.
  style.backgroundColor ||= "black";
}

function callFirst(target: object, names: string[]): unknown {
  const method = names.map((name) => Reflect.get(target, name)).find(Boolean);
  // DOM methods throw unless called on their own object, so `target` is passed as `this`. When no
  // name is known, nothing is called and undefined comes back.
  return typeof method === "function" ? Reflect.apply(method, target, []) : undefined;
}
