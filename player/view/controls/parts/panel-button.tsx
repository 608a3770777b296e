import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { IS_MOBILE } from "../../base/platform.ts";
import { useStore } from "../../base/store.ts";
import { ButtonState } from "../base/enums.ts";
import { roles } from "../base/roles.ts";
import { useControlBar } from "../state/control-bar.ts";
import { type Hideable, hideable } from "./fit-width.ts";
import { Icon, type IconName } from "./icon.tsx";
import { colorOf } from "./look.ts";
import { rowFor } from "./row-keys.ts";

const CLOSE_DELAY = 300;

interface PanelButtonProps {
  icon?: IconName;
  /** An icon of a plugin's own, as SVG. */
  markup?: string;
  text?: string;
  /** Shown above the button while the pointer is over it. */
  tip?: string;
  /** What the button is for, where neither tip nor text says it. */
  label?: string;
  /** Stands as "data-xq-role" on the button. */
  xqRole?: string;
  disabled?: boolean;
  isSpaced?: boolean;
  /** The button means something else after a click: its look and its tip begin anew. */
  resetOnClick?: boolean;
  /** Its name in the order in which a narrow bar hides its buttons; one without a name stays. */
  hideAs?: Hideable;
  onClick?(): void;
  /** What opens above the button while the pointer is over it, and the layer that it takes. */
  children?: ReactNode;
  layer?: number;
}

export function PanelButton(props: PanelButtonProps) {
  const { tip, text, xqRole, disabled = false, layer = -1, children, hideAs, onClick } = props;
  const { controls, panel } = useControlBar();
  // The tip stays above the timeline, where there is one.
  const { showProgress } = useStore(controls);
  const isOpen = useStore(panel).floatLayerId === layer;
  const [isHovered, setHovered] = useState(false);
  const root = useRef<HTMLDivElement>(null);
  const button = useRef<HTMLButtonElement>(null);
  const closing = useRef(0);
  useEffect(() => () => clearTimeout(closing.current), []);

  const light = () => {
    clearTimeout(closing.current);
    if (!IS_MOBILE) setHovered(true);
  };
  const enter = () => {
    if (disabled) return;
    light();
    if (children && !isOpen) panel.setFloatLayerId(layer);
  };
  const leave = () => {
    setHovered(false);
    if (children) closing.current = window.setTimeout(() => panel.closeLayer(layer), CLOSE_DELAY);
  };
  /** By keyboard, into what opens above the button, and on through it. */
  const goInside = (key: string) => {
    flushSync(() => panel.setFloatLayerId(layer));
    const inside = root.current?.querySelectorAll<HTMLElement>("button, [role=slider]") ?? [];
    const rows = [...inside].filter((element) => element !== button.current);
    rowFor(key, rows)?.focus();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const { key } = event;
    if (!children) return;
    if (key === "ArrowUp" || key === "ArrowDown") goInside(key);
    else if (key === "Escape" && isOpen) {
      panel.closeLayer(layer);
      button.current?.focus();
    } else return;
    // The page has keys of its own for the film.
    event.preventDefault();
    event.stopPropagation();
  };
  const look = isHovered && !disabled ? ButtonState.HOVER : ButtonState.DEFAULT;
  const color = colorOf(look);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: holds the button and what opens above it.
    <div
      ref={root}
      data-xq-role={xqRole}
      {...hideable(hideAs)}
      className={roles(
        "panel-button-wrapper",
        props.isSpaced && "panel-button-margins-left",
        disabled && "disabled",
      )}
      onMouseEnter={enter}
      onMouseMove={enter}
      onMouseLeave={leave}
      onFocus={({ target }) => target.matches(":focus-visible") && light()}
      onBlur={({ relatedTarget }) => !root.current?.contains(relatedTarget) && leave()}
      onKeyDown={onKeyDown}
      // A choice by keyboard closes its list under the focus. Only a pointer counts its clicks.
      onClick={({ detail, target }) => {
        if (detail === 0 && target !== button.current) button.current?.focus();
      }}
    >
      {isOpen && !disabled && children}
      {look === ButtonState.HOVER && tip && (
        <div
          data-xq-role={xqRole ? `${xqRole}-tip` : "btn-tip"}
          className={roles("panel-button-tip", !showProgress && "panel-button-tip-low-pos")}
        >
          <span className={roles("text")}>{tip}</span>
        </div>
      )}
      <button
        ref={button}
        type="button"
        disabled={disabled}
        aria-expanded={children ? isOpen : undefined}
        aria-label={[props.label || tip, text].filter(Boolean).join(" ")}
        onClick={({ detail }) => {
          if (props.resetOnClick) setHovered(false);
          if (onClick) onClick();
          else if (children && detail === 0) goInside("ArrowDown");
        }}
      >
        {props.icon && (
          <Icon name={props.icon} className={roles("panel-button-icon")} color={color} />
        )}
        {props.markup && (
          <span
            className={roles("panel-button-icon-plugin")}
            style={{ color }}
            // biome-ignore lint/security/noDangerouslySetInnerHtml: plugins are code of the page.
            dangerouslySetInnerHTML={{ __html: props.markup }}
          />
        )}
        {text && (
          <span className={roles("panel-button-text")} style={{ color }}>
            {text}
          </span>
        )}
      </button>
    </div>
  );
}
