/*
 * Places a menu of tickable rows beside the pointer, takes the focus while it is mounted and hands
 * it back at the end. The rows come from `menus`, while closing means clearing `contextMenu` in
 * the panel. That happens on a choice, on Escape, or a short while after the pointer has left.
 */
import { useEffect, useLayoutEffect, useRef } from "react";
import { useStore } from "../../base/store.ts";
import { type Point, placeOn } from "../base/pointer-fraction.ts";
import { roles } from "../base/roles.ts";
import { rowFor } from "../parts/row-keys.ts";
import { useControlBar } from "../state/control-bar.ts";

const CLOSE_DELAY = 300;
/** Pixels between the pointer and the menu. */
const GAP = 5;

/** Opens at the pointer, inside the player. */
export function PlayerContextMenu({ pointer }: { pointer: Point }) {
  const { deps, menus, panel } = useControlBar();
  useStore(menus);
  const menu = useRef<HTMLDivElement>(null);
  const closing = useRef(0);
  // A timer left running would clear the panel's `contextMenu` after this menu is gone, and could
  // so close a newer one.
  useEffect(() => () => clearTimeout(closing.current), []);

  useLayoutEffect(() => {
    if (!menu.current) return;
    const { style, offsetWidth, offsetHeight } = menu.current;
    const { container } = panel;
    const { x, y } = placeOn(container, pointer, deps.pluginRotate?.outerRotate);
    // Keeps the menu within the player: at 780 in a player 800 wide, a menu of 200 gets min(785,
    // 600) = 600. If the menu is larger than the player, the room is negative and 0 wins, so its
    // beginning stays in view.
    const place = (at: number, room: number) => `${Math.max(0, Math.min(at + GAP, room))}px`;
    style.left = place(x, container.clientWidth - offsetWidth);
    style.top = place(y, container.clientHeight - offsetHeight);
  }, [pointer, panel, deps]);

  // Its keys work at once; whoever had the focus gets it back.
  useLayoutEffect(() => {
    const element = menu.current;
    const before = document.activeElement;
    element?.focus({ preventScroll: true });
    return () => {
      // Layout effects are cleaned up before the element leaves the page, so the focus can still
      // be found inside. If it has moved elsewhere by then, it is left there.
      if (element?.contains(document.activeElement) && before instanceof HTMLElement)
        before.focus({ preventScroll: true });
    };
  }, []);

  const close = () => panel.update({ contextMenu: undefined });
  return (
    <div
      ref={menu}
      role="menu"
      tabIndex={-1}
      className={roles("context-menu")}
      onMouseEnter={() => clearTimeout(closing.current)}
      onMouseLeave={() => {
        // Coming back within this time cancels the closing, so a brief slip over the edge does no
        // harm.
        closing.current = window.setTimeout(close, CLOSE_DELAY);
      }}
      onKeyDown={(event) => {
        const row = rowFor(event.key, [...event.currentTarget.querySelectorAll("button")]);
        if (row) row.focus();
        else if (event.key === "Escape") close();
        else return;
        // Reached only by keys that were used here; the others return above and go on to the page.
        event.preventDefault();
        event.stopPropagation();
      }}
    >
      <div className={roles("context-menu-list")}>
        {menus.contextMenuItems.map(({ id, name, isChecked, handle }) => (
          <button
            key={id}
            type="button"
            role="menuitemcheckbox"
            aria-checked={isChecked}
            className={roles("context-menu-item")}
            onClick={() => {
              close();
              handle();
            }}
          >
            <span className={roles("context-menu-label")}>{name}</span>
            <span className={roles("context-menu-checkbox")} />
          </button>
        ))}
      </div>
    </div>
  );
}
