import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { Dialog, DialogContent, DialogTitle, Select, SelectTrigger } from "#ui";
import { show } from "#ui/testing";
import { SHORTCUT_ACTIONS, type ShortcutAction } from "./actions.ts";
import { setShortcutBlocked } from "./registry.ts";
import { useBlockShortCut, useShortcut } from "./use-shortcut.ts";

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

  await userEvent.keyboard("{Alt>}s{/Alt}x");
  remove();
  await userEvent.keyboard("s");
  expect(first).toHaveBeenCalledTimes(keys.length);
});

test("a held key moves on frame by frame, but plays and deletes once", async () => {
  const run = vi.fn();
  show(<Listener run={run} />);
  await userEvent.keyboard("{ArrowRight>3/}{Delete>3/}{ >3/}");
  const { SKIP_FORWARD, DELETE_CLIP, PLAY_PAUSE } = SHORTCUT_ACTIONS;
  expect(run.mock.calls.flat()).toEqual([
    ...[SKIP_FORWARD, SKIP_FORWARD, SKIP_FORWARD],
    DELETE_CLIP,
    PLAY_PAUSE,
  ]);
});

test("shortcuts rest while anyone blocks them, and no longer", async () => {
  const run = vi.fn();
  show(<Listener run={run} />);
  const removeBlocker = show(<Blocker />);
  setShortcutBlocked(true);
  await userEvent.keyboard("s");
  setShortcutBlocked(false);
  await userEvent.keyboard("s");
  expect(run).not.toHaveBeenCalled();
  removeBlocker();
  await userEvent.keyboard("s");
  expect(run).toHaveBeenCalledOnce();
});

test("a field keeps what is typed into it, and a dialog every key", async () => {
  const run = vi.fn();
  const remove = show(
    <>
      <Listener run={run} />
      <input aria-label="Name" />
      <Select>
        <SelectTrigger aria-label="Font" />
      </Select>
    </>,
  );
  await userEvent.click(page.getByRole("textbox"));
  await userEvent.keyboard("s {Backspace}{Control>}z{/Control}{Control>}s{/Control}");
  expect(run.mock.calls).toEqual([[SHORTCUT_ACTIONS.SAVE_PROJECT]]);
  run.mockClear();
  page.getByRole("combobox").element().focus();
  await userEvent.keyboard("s {Delete}{Control>}z{/Control}");
  expect(run.mock.calls).toEqual([[SHORTCUT_ACTIONS.DELETE_CLIP], [SHORTCUT_ACTIONS.UNDO]]);
  run.mockClear();
  remove();

  show(
    <Dialog open>
      <Listener run={run} />
      <DialogContent aria-describedby={undefined}>
        <DialogTitle>Keyboard shortcut</DialogTitle>
      </DialogContent>
    </Dialog>,
  );
  await expect.element(page.getByRole("dialog")).toBeVisible();
  await userEvent.keyboard("s {Delete}");
  expect(run).not.toHaveBeenCalled();
});
