/*
 * Presses real keys in a browser and checks which actions reach the handlers that mounted
 * components registered. Listener hands the action to a mock, so a flattened list of its calls
 * shows what ran and in which order. The cases go from plain key lookup through held keys and
 * blocking to controls and dialogs that keep keys for themselves. Saving is pressed in each of
 * them, because it takes a path of its own past blocks and focused controls.
 */
import type { ReactNode } from "react";
import { expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import {
  Button,
  Dialog,
  DialogContent,
  DialogTitle,
  DropdownMenu,
  DropdownMenuTrigger,
  Select,
  SelectTrigger,
} from "#ui";
import { show } from "#ui/testing";
import { SHORTCUT_ACTIONS, type ShortcutAction } from "./actions.ts";
import { setShortcutBlocked } from "./registry.ts";
import { useBlockShortCut, useShortcut } from "./use-shortcut.ts";

/**
 * Registers one handler per action and passes on the action instead of the event, so each recorded
 * call holds just that action. The loop keeps the order of hooks stable because the list is
 * constant.
 */
function Listener({ run }: { run: (action: ShortcutAction) => void }) {
  for (const action of Object.values(SHORTCUT_ACTIONS)) {
    // biome-ignore lint/correctness/useHookAtTopLevel: the list never changes
    useShortcut(action, () => run(action));
  }
  return null;
}

function Blocker() {
  useBlockShortCut();
  return null;
}

/**
 * Covers the lookup's forms: a lone "s" is raised to "S", Meta counts as "Ctrl", and Control with
 * Shift and Z becomes "Ctrl Shift Z".
 */
const keys: [keys: string, action: ShortcutAction][] = [
  ["{ArrowLeft}", SHORTCUT_ACTIONS.SKIP_BACK],
  [" ", SHORTCUT_ACTIONS.PLAY_PAUSE],
  ["{Shift>}+{/Shift}", SHORTCUT_ACTIONS.TIMELINE_ZOOM_IN],
  ["{Shift>}Z{/Shift}", SHORTCUT_ACTIONS.TIMELINE_FIT],
  ["{Backspace}", SHORTCUT_ACTIONS.DELETE_CLIP],
  ["s", SHORTCUT_ACTIONS.SPLIT_CLIP],
  ["{Control>}s{/Control}", SHORTCUT_ACTIONS.SAVE_PROJECT],
  ["{Meta>}z{/Meta}", SHORTCUT_ACTIONS.UNDO],
  ["{Control>}{Shift>}Z{/Shift}{/Control}", SHORTCUT_ACTIONS.REDO],
];

test("keys run the actions of the components that are there", async () => {
  const first = vi.fn();
  const second = vi.fn();
  const remove = show(
    <>
      <Listener run={first} />
      <Listener run={second} />
    </>,
  );
  for (const [press] of keys) await userEvent.keyboard(press);
  expect(first.mock.calls.flat()).toEqual(keys.map(([, action]) => action));
  expect(second.mock.calls).toEqual(first.mock.calls);

  // Neither "Alt S" nor "X" is in the key table, and after the removal "s" has no handler left, so
  // the count stays at one call per row.
  await userEvent.keyboard("{Alt>}s{/Alt}x");
  remove();
  await userEvent.keyboard("s");
  expect(first).toHaveBeenCalledTimes(keys.length);
});

test("a held key moves on frame by frame, but plays and deletes once", async () => {
  const run = vi.fn();
  show(<Listener run={run} />);
  const leftToBrowser: string[] = [];
  const note = ({ key, defaultPrevented }: KeyboardEvent) => {
    if (!defaultPrevented) leftToBrowser.push(key);
  };
  // The window hears a bubbling press after the document does, so the note sees whether a shortcut
  // has already prevented it.
  window.addEventListener("keydown", note);
  onTestFinished(() => window.removeEventListener("keydown", note));
  await userEvent.keyboard("{ArrowRight>3/}{Delete>3/}{ >3/}{Control>}{s>3/}{/Control}");
  const { SKIP_FORWARD, DELETE_CLIP, PLAY_PAUSE, SAVE_PROJECT } = SHORTCUT_ACTIONS;
  expect(run.mock.calls.flat()).toEqual([
    SKIP_FORWARD,
    SKIP_FORWARD,
    SKIP_FORWARD,
    DELETE_CLIP,
    PLAY_PAUSE,
    SAVE_PROJECT,
  ]);
  // Repeats that run nothing are still prevented, or a held Space could scroll the page. Control
  // alone names no action and passes through.
  expect(leftToBrowser).toEqual(["Control"]);
});

test("shortcuts but for saving rest while anyone blocks them, and no longer", async () => {
  const run = vi.fn();
  show(<Listener run={run} />);
  const removeBlocker = show(<Blocker />);
  // Two reasons now block at once. Clearing this one leaves the Blocker's own, so the second "s"
  // still runs nothing.
  setShortcutBlocked(true);
  await userEvent.keyboard("s");
  setShortcutBlocked(false);
  await userEvent.keyboard("s");
  expect(run).not.toHaveBeenCalled();
  await userEvent.keyboard("{Control>}s{/Control}");
  removeBlocker();
  await userEvent.keyboard("s");
  expect(run.mock.calls.flat()).toEqual([SAVE_PROJECT, SPLIT_CLIP]);
});

const { SPLIT_CLIP, PLAY_PAUSE, DELETE_CLIP, UNDO, SAVE_PROJECT, EDIT_TEXT } = SHORTCUT_ACTIONS;

// Each last column lists what still runs, in the order of the presses: split, delete, undo, save,
// play, edit text. A closed list, for example, takes the "s" and Space and Enter, but Control with
// Z is no plain letter, so undo stays.
test.each<[control: string, widget: ReactNode, left: ShortcutAction[]]>([
  ["text field", <input key="" />, [SAVE_PROJECT]],
  ["colour", <input key="" type="color" />, [SPLIT_CLIP, DELETE_CLIP, UNDO, SAVE_PROJECT]],
  [
    "closed list",
    <Select key="">
      <SelectTrigger />
    </Select>,
    [DELETE_CLIP, UNDO, SAVE_PROJECT],
  ],
  [
    "closed menu",
    <DropdownMenu key="">
      <DropdownMenuTrigger />
    </DropdownMenu>,
    [SPLIT_CLIP, DELETE_CLIP, UNDO, SAVE_PROJECT],
  ],
  [
    "button",
    <button key="" type="button" />,
    [SPLIT_CLIP, DELETE_CLIP, UNDO, SAVE_PROJECT, PLAY_PAUSE],
  ],
  [
    "button of the kit",
    <Button key="" />,
    [SPLIT_CLIP, DELETE_CLIP, UNDO, SAVE_PROJECT, PLAY_PAUSE],
  ],
  [
    "clip that is selected already",
    // biome-ignore lint/a11y/useSemanticElements: as on the timeline
    <div key="" role="button" tabIndex={0} aria-pressed />,
    [SPLIT_CLIP, DELETE_CLIP, UNDO, SAVE_PROJECT, PLAY_PAUSE, EDIT_TEXT],
  ],
])("a %s keeps the keys that it uses", async (_control, widget, left) => {
  const run = vi.fn();
  show(
    <>
      <Listener run={run} />
      <div data-testid="widget">{widget}</div>
    </>,
  );
  // Keys go to whatever has the focus, so the widget's own element must have it before the first
  // press.
  const control = page.getByTestId("widget").element().firstElementChild;
  if (control instanceof HTMLElement) control.focus();
  await userEvent.keyboard("s{Delete}{Control>}z{/Control}{Control>}s{/Control} {Enter}");
  expect(run.mock.calls.flat()).toEqual(left);
});

test("a dialog keeps every key, and leaves saving to the page", async () => {
  const run = vi.fn();
  show(
    <Dialog open>
      <Listener run={run} />
      <DialogContent aria-describedby={undefined}>
        <DialogTitle>Keyboard shortcut</DialogTitle>
      </DialogContent>
    </Dialog>,
  );
  // The keys must wait until the dialog is there, or they would reach the page as ordinary
  // shortcuts.
  await expect.element(page.getByRole("dialog")).toBeVisible();
  await userEvent.keyboard("s {Delete}{Control>}s{/Control}");
  expect(run.mock.calls.flat()).toEqual([SAVE_PROJECT]);
});
