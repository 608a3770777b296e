import { type MouseEvent, type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { useStore } from "../../base/store.ts";
import { FloatLayer } from "../base/enums.ts";
import { topOn } from "../base/pointer-fraction.ts";
import { roles } from "../base/roles.ts";
import { ControlsText } from "../base/texts.ts";
import { fitOrder } from "../parts/fit-width.ts";
import { Icon } from "../parts/icon.tsx";
import { playbackRates } from "../parts/playback-rates.ts";
import type { MenuItem } from "../state/adaptive-btns-context.ts";
import { useControlBar } from "../state/control-bar.ts";

const ROW_HEIGHT = 50;
const MAX_HEIGHT = 250;
/** Pixels between the menu and the top of the player. */
const MARGIN = 15;

interface SubList {
  choices: { val: number; label: string }[];
  checked: number;
  choose(val: number): void;
}

/** On a phone: all choices for which the play bar has no room, behind one button. */
export function OverflowMenu({ disabled }: { disabled: boolean }) {
  const { deps, controls, menus, panel } = useControlBar();
  const { text } = deps;
  const state = useStore(controls);
  useStore(menus);
  const { overflowItems } = menus;
  const { floatLayerId, height } = useStore(panel);
  const isOpen = floatLayerId === FloatLayer.OVERFLOW;
  const [sub, setSub] = useState<SubList>();
  const button = useRef<HTMLButtonElement>(null);
  const menu = useRef<HTMLDivElement>(null);
  if (!isOpen && sub) setSub(undefined);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the room depends on the player's height.
  useLayoutEffect(() => {
    if (!menu.current || !button.current) return;
    const top = topOn(panel.container, button.current, deps.pluginRotate?.outerRotate);
    menu.current.style.maxHeight = `${Math.min(top - MARGIN, MAX_HEIGHT)}px`;
  }, [height, floatLayerId, panel, deps]);

  // The ticked row in the middle; the way back is the first row.
  useLayoutEffect(() => {
    if (!menu.current) return;
    const index = sub ? sub.choices.findIndex(({ val }) => val === sub.checked) : -1;
    const middle = (menu.current.clientHeight - ROW_HEIGHT) / 2;
    menu.current.scrollTop = index < 0 ? 0 : (index + 1) * ROW_HEIGHT - middle;
  }, [sub]);

  const choosers = [
    controls.showLevel &&
      state.levels.length > 1 && {
        xqRole: "video-btn",
        name: ControlsText.VIDEO_TRACK,
        choices: state.levels,
        checked: state.currentLevel,
        choose: controls.changeLevel,
      },
    controls.showLevel &&
      state.audioLevels.length > 1 && {
        xqRole: "audio-btn",
        name: ControlsText.AUDIO_TRACK,
        choices: state.audioLevels,
        checked: state.currentAudioLevel,
        choose: controls.changeAudioLevel,
      },
    state.showPlaybackRateOverflow && {
      xqRole: "rate-btn",
      name: ControlsText.PLAYBACK_RATE,
      choices: playbackRates(text),
      checked: state.playbackRate,
      choose: controls.changePlaybackRate,
    },
  ].filter((chooser) => chooser !== false);
  if (choosers.length === 0 && overflowItems.length === 0) return null;

  // A click that reaches the document closes the menu.
  const open = (list: SubList) => (event: MouseEvent) => {
    event.nativeEvent.stopPropagation();
    setSub(list);
  };
  const listOf = ({ children = [] }: MenuItem): SubList => ({
    choices: children.map(({ name }, val) => ({ val, label: name })),
    checked: children.findIndex(({ isChecked }) => isChecked),
    choose: (val) => children[val]?.handle(),
  });
  const close = () => panel.closeLayer(FloatLayer.OVERFLOW);

  return (
    <div
      {...fitOrder(5)}
      data-xq-role="overflow-btn"
      className={roles("panel-button-wrapper", "panel-button-margins-left", disabled && "disabled")}
    >
      <button
        ref={button}
        type="button"
        disabled={disabled}
        aria-label={text(ControlsText.OPTIONS)}
        aria-expanded={isOpen}
        onClick={(event) => {
          event.nativeEvent.stopPropagation();
          panel.setFloatLayerId(isOpen ? FloatLayer.NONE : FloatLayer.OVERFLOW);
        }}
      >
        <Icon name="more" className={roles("panel-button-icon")} />
      </button>
      <div ref={menu} data-xq-role="overflow" className={roles("overflow", !isOpen && "closed")}>
        {sub ? (
          <>
            <OverflowItem
              onClick={(event) => {
                event.nativeEvent.stopPropagation();
                setSub(undefined);
              }}
            >
              {text(ControlsText.OPTIONS)}
            </OverflowItem>
            {sub.choices.map(({ val, label }) => (
              <OverflowItem
                key={val}
                checked={val === sub.checked}
                onClick={() => {
                  close();
                  sub.choose(val);
                  // The bar tells what was chosen.
                  panel.wake();
                }}
              >
                {label}
              </OverflowItem>
            ))}
          </>
        ) : (
          <>
            {choosers.map(({ xqRole, name, ...list }) => (
              <OverflowItem key={xqRole} xqRole={xqRole} onClick={open(list)}>
                {text(name)}
              </OverflowItem>
            ))}
            {overflowItems.map((item) => (
              <OverflowItem
                key={item.id}
                xqRole="inline-btn"
                checked={item.isChecked}
                onClick={
                  item.children
                    ? open(listOf(item))
                    : () => {
                        close();
                        item.handle();
                      }
                }
              >
                {item.name}
              </OverflowItem>
            ))}
          </>
        )}
      </div>
    </div>
  );
}

interface OverflowItemProps {
  xqRole?: string;
  /** Without it the row has no box to tick. */
  checked?: boolean;
  onClick(event: MouseEvent): void;
  children: ReactNode;
}

function OverflowItem({ xqRole, checked, onClick, children }: OverflowItemProps) {
  return (
    <button
      type="button"
      data-xq-role={xqRole}
      aria-pressed={checked}
      className={roles("overflow-item")}
      onClick={onClick}
    >
      <span className={roles("overflow-content")}>{children}</span>
      {checked !== undefined && <span className={roles("overflow-checkbox")} />}
    </button>
  );
}
