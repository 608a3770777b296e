/*
 * Gathers the player's own choices and the overflow items of `menus` into one popup of two levels.
 * Whether it is open is told by the panel's `floatLayerId`; which second level shows is local
 * state in `openChoice`. A row with several values puts its `Choice` there and the sub list takes
 * the place of the rows, while a plain row closes the menu and acts. Clicks that should leave the
 * menu open have to pass through `keepOpen`.
 */
import { type MouseEvent, type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { useStore } from "../../base/store.ts";
import { FloatLayer } from "../base/enums.ts";
import { topOn } from "../base/pointer-fraction.ts";
import { roles } from "../base/roles.ts";
import { ControlsText } from "../base/texts.ts";
import { hideable } from "../parts/fit-width.ts";
import { Icon } from "../parts/icon.tsx";
import { playbackRates } from "../parts/playback-rates.ts";
import type { MenuItem } from "../state/adaptive-btns-context.ts";
import { useControlBar } from "../state/control-bar.ts";

/**
 * In pixels. The scroll position is reckoned from this and no row is measured, so it has to agree
 * with the height that a row is really drawn at.
 */
const ROW_HEIGHT = 50;
/**
 * The menu grows no higher than this, even where the player has more room above the button.
 */
const MAX_HEIGHT = 250;
/** Pixels between the menu and the top of the player. */
const MARGIN = 15;

/** What a row of the menu leads to. */
interface Choice {
  /**
   * Each `val` also serves as the React key of its row, so values must not repeat within one list.
   */
  levels: { val: number; label: string }[];
  /**
   * Ticks the row with the same `val`. If no row has it, none is ticked and the list opens at its
   * top.
   */
  checkedValue: number;
  onCheck(val: number): void;
}

/** On a phone: all choices for which the play bar has no room, behind one button. */
export function OverflowMenu({ disabled }: { disabled: boolean }) {
  const { deps, menus, panel } = useControlBar();
  const { text } = deps;
  useStore(menus);
  const { overflowItems } = menus;
  const { floatLayerId, height } = useStore(panel);
  const isOpen = floatLayerId === FloatLayer.OVERFLOW;
  // Holds the levels and the tick as they stood at the click. A list that is already open doesn't
  // follow later changes in the stores; opening it again does.
  const [openChoice, setOpenChoice] = useState<Choice>();
  const button = useRef<HTMLButtonElement>(null);
  const menu = useRef<HTMLDivElement>(null);
  const choices = usePlayerChoices();
  // However the menu was closed, it opens next time with its first level. Setting state while
  // rendering makes React render again at once, and the test for `openChoice` keeps that from
  // going round for ever.
  if (!isOpen && openChoice) setOpenChoice(undefined);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the room depends on the player's height.
  useLayoutEffect(() => {
    // Both are null while the component renders nothing for want of choices.
    if (!menu.current || !button.current) return;
    const top = topOn(panel.container, button.current, deps.pluginRotate?.outerRotate);
    // With the button 200 pixels below the player's top the menu gets 185; with 400 it gets the
    // full 250.
    menu.current.style.maxHeight = `${Math.min(top - MARGIN, MAX_HEIGHT)}px`;
  }, [height, floatLayerId, panel, deps]);

  // The ticked row in the middle; the way back is the first row.
  useLayoutEffect(() => {
    if (!menu.current) return;
    const { levels = [], checkedValue } = openChoice ?? {};
    const index = levels.findIndex(({ val }) => val === checkedValue);
    // The space above a row that stands in the middle: in a menu of 250 pixels, (250 - 50) / 2 =
    // 100.
    const middle = (menu.current.clientHeight - ROW_HEIGHT) / 2;
    // For the row with index 3 in a menu of 250 pixels this is 4 * 50 - 100 = 100, which puts the
    // row 100 to 150 pixels below the menu's top. For index 0 it comes to -50, which the browser
    // takes as 0.
    menu.current.scrollTop = index < 0 ? 0 : (index + 1) * ROW_HEIGHT - middle;
  }, [openChoice]);

  // Stands below the hooks, because React needs the same hooks to run in each render.
  if (choices.length === 0 && overflowItems.length === 0) return null;
  const close = () => panel.closeLayer(FloatLayer.OVERFLOW);

  return (
    <div
      {...hideable("overflow")}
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
          // Otherwise the very click that opens the menu would go on to close it.
          keepOpen(event);
          panel.setFloatLayerId(isOpen ? FloatLayer.NONE : FloatLayer.OVERFLOW);
        }}
      >
        <Icon name="more" className={roles("panel-button-icon")} />
      </button>
      <div ref={menu} data-xq-role="overflow" className={roles("overflow", !isOpen && "closed")}>
        {openChoice ? (
          <OverflowSubList
            levels={openChoice.levels}
            checkedValue={openChoice.checkedValue}
            text={text}
            onBack={() => setOpenChoice(undefined)}
            onCheck={(val) => {
              // Closes first, so that the menu is out of the way before the choice takes effect;
              // `wake` comes last, when there is a choice to show.
              close();
              openChoice.onCheck(val);
              // The bar tells what was chosen.
              panel.wake();
            }}
          />
        ) : (
          <>
            {choices.map(({ xqRole, name, ...choice }) => (
              <OverflowItem
                key={xqRole}
                xqRole={xqRole}
                onClick={(event) => {
                  // The menu stays open, since this click only swaps its rows for the sub list.
                  keepOpen(event);
                  setOpenChoice(choice);
                }}
              >
                {text(name)}
              </OverflowItem>
            ))}
            {overflowItems.map((item) => (
              <OverflowItem
                key={item.id}
                xqRole="inline-btn"
                checked={item.isChecked}
                onClick={(event) => {
                  // An item with children leads to a second level; one without acts at once and
                  // needs the menu no more.
                  if (item.children) {
                    keepOpen(event);
                    setOpenChoice(choiceOf(item.children));
                  } else {
                    close();
                    item.handle();
                  }
                }}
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

/** Qualities, sound tracks and speeds, as far as there are several. */
function usePlayerChoices() {
  // Builds the list anew in each render from the state of `controls`, so the ticks of the first
  // level's choices are current when a row is clicked.
  const { deps, controls } = useControlBar();
  const state = useStore(controls);
  const choices: (Choice & { xqRole: string; name: ControlsText })[] = [];
  // A single quality leaves nothing to choose, so the row appears from two upwards.
  if (controls.showLevel && state.levels.length > 1)
    choices.push({
      xqRole: "video-btn",
      name: ControlsText.VIDEO_TRACK,
      levels: state.levels,
      checkedValue: state.currentLevel,
      onCheck: controls.changeLevel,
    });
  // Sound tracks hang on the same `showLevel` switch as the qualities: with it off, neither row is
  // offered.
  if (controls.showLevel && state.audioLevels.length > 1)
    choices.push({
      xqRole: "audio-btn",
      name: ControlsText.AUDIO_TRACK,
      levels: state.audioLevels,
      checkedValue: state.currentAudioLevel,
      onCheck: controls.changeAudioLevel,
    });
  // Depends on its own flag alone. The rates are a fixed list, so there is no count to test.
  if (state.showPlaybackRateOverflow)
    choices.push({
      xqRole: "rate-btn",
      name: ControlsText.PLAYBACK_RATE,
      levels: playbackRates(deps.text),
      checkedValue: state.playbackRate,
      onCheck: controls.changePlaybackRate,
    });
  return choices;
}

/**
 * Menu items carry no number, so their index serves as `val`. With three items of which the second
 * is ticked, the values are 0, 1 and 2, `checkedValue` is 1, and choosing 2 calls `handle` of the
 * third. With none ticked, `checkedValue` is -1, which matches no row.
 */
function choiceOf(items: MenuItem[]): Choice {
  return {
    levels: items.map(({ name }, val) => ({ val, label: name })),
    checkedValue: items.findIndex(({ isChecked }) => isChecked),
    onCheck: (val) => items[val]?.handle(),
  };
}

/** A click that reaches the document closes the menu. */
function keepOpen(event: MouseEvent): void {
  // React listens at its root container, so stopping the native event there keeps it from
  // listeners on the document, while React handlers further up the tree still run.
  event.nativeEvent.stopPropagation();
}

interface OverflowSubListProps extends Choice {
  text(key: ControlsText): string;
  onBack(): void;
}

/** Stands in the place of the menu's rows while one of them is open. */
function OverflowSubList({ levels, checkedValue, text, onBack, onCheck }: OverflowSubListProps) {
  // The way back is given no `checked`, so it has no box, unlike the levels below it.
  return (
    <>
      <OverflowItem
        onClick={(event) => {
          // Going back only changes the rows. The levels need no such call, as choosing one closes
          // the menu anyway.
          keepOpen(event);
          onBack();
        }}
      >
        {text(ControlsText.OPTIONS)}
      </OverflowItem>
      {levels.map(({ val, label }) => (
        <OverflowItem key={val} checked={val === checkedValue} onClick={() => onCheck(val)}>
          {label}
        </OverflowItem>
      ))}
    </>
  );
}

interface OverflowItemProps {
  xqRole?: string;
  /** Without it the row has no box to tick. */
  checked?: boolean;
  onClick(event: MouseEvent): void;
  children: ReactNode;
}

/**
 * Tells `undefined` from `false`: an unticked row still gets its box and `aria-pressed="false"`,
 * whereas a row without `checked` gets neither.
 */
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
