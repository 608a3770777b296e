/*
 * Opens dialogs and confirmations in a browser and checks how they close, where the focus goes
 * afterwards, and that they fit the window. Small components hold the open state for the cases
 * without a trigger, where a button, a menu item or a list choice opens the dialog. Several tests
 * repeat a press quickly or act while something is still fading out, since a closing element
 * remains in the page for a while. Most assertions therefore wait for a state instead of reading
 * it once.
 */
import { useState } from "react";
import { expect, onTestFinished, test, vi } from "vitest";
import { type Locator, page, userEvent } from "vitest/browser";
import { Button } from "./button.tsx";
import { ConfirmAlert } from "./confirm-alert.tsx";
import { Dialog, DialogClose, DialogContent, DialogTitle, DialogTrigger } from "./dialog.tsx";
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from "./dropdown-menu.tsx";
import { Select, SelectContent, SelectItem, SelectTrigger, SelectValue } from "./select.tsx";
import { show } from "./testing/show.tsx";
import { SimpleTooltip } from "./tooltip.tsx";

/**
 * The exact match keeps a short name such as "Close" from also finding buttons whose names merely
 * contain it.
 */
const button = (name: string) => page.getByRole("button", { name, exact: true });
/**
 * A locator searches anew each time it is used, so these can be shared by tests that each draw
 * their own page.
 */
const dialog = page.getByRole("dialog");
const nameField = page.getByLabelText("Name", { exact: true });

test("a dialog closes by its cross, unless it has none, and by Escape", async () => {
  show(
    [false, true].map((hideCloseButton) => (
      <Dialog key={String(hideCloseButton)}>
        <DialogTrigger>{hideCloseButton ? "Without cross" : "With cross"}</DialogTrigger>
        <DialogContent hideCloseButton={hideCloseButton} aria-describedby={undefined}>
          <DialogTitle>Rename</DialogTitle>
        </DialogContent>
      </Dialog>
    )),
  );
  await button("With cross").click();
  await button("Close").click();
  await expect.element(dialog).not.toBeInTheDocument();
  // Closing hands the focus back to the trigger that opened this dialog, not to the other one.
  await expect.element(button("With cross")).toHaveFocus();

  await button("Without cross").click();
  // Waits for the dialog before looking for the cross, as a cross missing from a dialog not yet
  // open would prove nothing.
  await expect.element(dialog).toBeVisible();
  await expect.element(button("Close")).not.toBeInTheDocument();
  await userEvent.keyboard("{Escape}");
  await expect.element(button("Without cross")).toHaveFocus();
});

test("a long name is cut, and widens no dialog", async () => {
  show(
    <Dialog open>
      <DialogContent aria-describedby={undefined}>
        <DialogTitle>Rename</DialogTitle>
        <section>
          <p className="truncate">{"A name ".repeat(50)}</p>
        </section>
      </DialogContent>
    </Dialog>,
  );
  // The name is 7 characters repeated 50 times, 350 in all on one line. Equal widths mean that the
  // panel has nothing to scroll sideways, so the text was cut inside it.
  const { scrollWidth, clientWidth } = dialog.element();
  expect(scrollWidth).toBe(clientWidth);
});

test("panels keep clear of the title strip, and a dialog scrolls in a low window", async () => {
  document.documentElement.style.setProperty("--desktop-title-bar-height", "38px");
  // The property sits on the root element, outside what the test draws, so it is removed even when
  // the test fails; later tests would otherwise be laid out below a strip.
  onTestFinished(() => {
    document.documentElement.style.removeProperty("--desktop-title-bar-height");
  });
  show(
    <>
      <SimpleTooltip content="Renames the project">
        <Button style={{ position: "fixed", top: 40 }}>Rename</Button>
      </SimpleTooltip>
      <Dialog>
        <DialogTrigger>Open</DialogTrigger>
        <DialogContent aria-describedby={undefined}>
          <DialogTitle>Rename</DialogTitle>
          <div style={{ height: innerHeight * 2 }} />
          <DialogClose>Cancel</DialogClose>
        </DialogContent>
      </Dialog>
    </>,
  );
  // Polls because a panel may still be moving as it opens. The 38 is the strip's height set above.
  // The button at 40 leaves only 2px under the strip, so a tooltip above it would fail here.
  const expectClear = async (panel: Locator) => {
    const isClear = () => {
      const { top, bottom } = panel.element().getBoundingClientRect();
      return top > 38 && bottom < innerHeight;
    };
    await expect.poll(isClear).toBe(true);
  };
  await button("Rename").hover();
  // Radix draws a tooltip's text a second time, hidden, for screen readers, so the first match is
  // taken.
  await expectClear(page.getByText("Renames the project").first());
  await button("Open").click();
  await expectClear(dialog);
  // Cancel lies below a filler twice as high as the window, so it can be clicked only if the panel
  // scrolls.
  await button("Cancel").click();
  await expect.element(dialog).not.toBeInTheDocument();
});

/**
 * The dialog has no trigger, so Radix can't know by itself where the focus came from. One state is
 * set from two places: a plain button, and a menu item that disappears once chosen.
 */
function RenamesFromItsState() {
  const [open, setOpen] = useState(false);
  return (
    <>
      <Button onClick={() => setOpen(true)}>Rename</Button>
      <DropdownMenu>
        <DropdownMenuTrigger>More</DropdownMenuTrigger>
        <DropdownMenuContent>
          <DropdownMenuItem>Copy</DropdownMenuItem>
          <DropdownMenuItem onSelect={() => setOpen(true)}>Rename</DropdownMenuItem>
        </DropdownMenuContent>
      </DropdownMenu>
      <Dialog open={open} onOpenChange={setOpen}>
        <DialogContent aria-describedby={undefined}>
          <DialogTitle>Rename</DialogTitle>
          {/* Takes the focus before the dialog itself does. */}
          <input aria-label="Name" autoFocus />
        </DialogContent>
      </Dialog>
    </>
  );
}

test("the focus returns to where it was when a dialog has no trigger of its own", async () => {
  show(<RenamesFromItsState />);
  await button("Rename").click();
  // The field takes the focus as it is mounted, so the element to return to has to be noted before
  // that.
  await expect.element(nameField).toHaveFocus();
  await userEvent.keyboard("{Escape}");
  await expect.element(button("Rename")).toHaveFocus();

  // Tab moves from Rename to More, the next button, and Enter opens its menu with the first item
  // focused.
  await userEvent.keyboard("{Tab}{Enter}");
  await expect.element(page.getByRole("menuitem", { name: "Copy" })).toHaveFocus();
  await userEvent.keyboard("{ArrowDown}");
  await expect.element(page.getByRole("menuitem", { name: "Rename" })).toHaveFocus();
  await userEvent.keyboard("{Enter}");
  await expect.element(nameField).toHaveFocus();
  await userEvent.keyboard("{Escape}");
  // The chosen item has gone along with its menu, so the focus goes to the button that opened the
  // menu.
  await expect.element(button("More")).toHaveFocus();
  // A press by mouse has to work again after both rounds; a page left blocked by a closed layer
  // would fail here.
  await button("Rename").click();
  await expect.element(dialog).toBeVisible();
});

test("a double click beside where a dialog opens leaves it open; a later click closes it", async () => {
  show(<RenamesFromItsState />);
  // Without the pause it would be over before the dialog listens.
  await button("Rename").dblClick({ delay: 50 });
  await expect.element(nameField).toHaveFocus();
  // The state is checked too, because a dialog that is fading out can still be found in the page.
  await expect.element(dialog).toHaveAttribute("data-state", "open");
  // The point near the corner lies on the overlay, beside the centred panel. Without force the
  // click would wait for the body, which the overlay covers, to receive it.
  await userEvent.click(document.body, { position: { x: 5, y: 5 }, force: true });
  await expect.element(dialog).not.toBeInTheDocument();
});

/**
 * The choice is never stored in the list's value; it serves only to open the dialog.
 */
function RenamesFromList() {
  const [open, setOpen] = useState(false);
  return (
    <>
      <Select value="" onValueChange={() => setOpen(true)}>
        <SelectTrigger aria-label="Voice">
          <SelectValue />
        </SelectTrigger>
        <SelectContent>
          <SelectItem value="own">Rename</SelectItem>
        </SelectContent>
      </Select>
      <Dialog open={open} onOpenChange={setOpen}>
        <DialogContent aria-describedby={undefined}>
          <DialogTitle>Rename</DialogTitle>
        </DialogContent>
      </Dialog>
    </>
  );
}

test.each(["while the list fades out", "after the list is gone"])(
  "the focus returns to a list from which a dialog was opened, %s",
  async (moment) => {
    show(<RenamesFromList />);
    await page.getByRole("combobox").click();
    const choice = page.getByRole("option");
    await choice.click();
    // Focus on the cross shows that the dialog has taken over, so Escape goes to it and not to the
    // list.
    await expect.element(button("Close")).toHaveFocus();
    // Only the second run waits for the option to leave the page. The first sends Escape as soon
    // as the dialog has the focus, when the list may still be there.
    if (moment === "after the list is gone") await expect.element(choice).not.toBeInTheDocument();
    await userEvent.keyboard("{Escape}");
    await expect.element(page.getByRole("combobox")).toHaveFocus();
  },
);

test("only its owner closes a confirmation", async () => {
  const onCancel = vi.fn();
  const onContinue = vi.fn();
  show(
    <ConfirmAlert open title="Delete" desc="For good." onCancel={onCancel} onContinue={onContinue}>
      <button type="button">Delete</button>
    </ConfirmAlert>,
  );
  const alert = page.getByRole("alertdialog");
  // An alert dialog starts on its cancel button, so a hasty Enter doesn't confirm.
  await expect.element(button("Cancel")).toHaveFocus();
  await userEvent.keyboard("{Escape}");
  expect(onCancel).not.toHaveBeenCalled();
  await button("Cancel").click();
  await button("Close").click();
  // One call comes from Cancel and one from the cross; Escape has added none.
  expect(onCancel).toHaveBeenCalledTimes(2);
  await button("Continue").click();
  expect(onContinue).toHaveBeenCalledOnce();
  // Neither answer changed the open prop, so the alert is still there.
  await expect.element(alert).toBeVisible();
});

/**
 * Offers two ways to the same deletion: the menu item deletes at once and its menu closes by
 * itself, while the confirmation deletes and then closes through the state.
 */
function DeletesOnce({ onDelete }: { onDelete: () => void }) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <DropdownMenu>
        <DropdownMenuTrigger>More</DropdownMenuTrigger>
        <DropdownMenuContent>
          <DropdownMenuItem onSelect={onDelete}>Delete</DropdownMenuItem>
        </DropdownMenuContent>
      </DropdownMenu>
      <Button onClick={() => setOpen(true)}>Ask</Button>
      <ConfirmAlert
        open={open}
        onContinue={() => {
          onDelete();
          setOpen(false);
        }}
      />
    </>
  );
}

test.each([
  { opener: "More", choice: page.getByRole("menuitem") },
  { opener: "Ask", choice: button("Continue") },
])("a choice behind $opener is made once, however fast it is repeated", async (one) => {
  const onDelete = vi.fn();
  show(<DeletesOnce onDelete={onDelete} />);
  await button(one.opener).click();
  // The second click comes while the menu or alert is closing and its element may still be in the
  // page, so it has to be refused there.
  await one.choice.dblClick();
  await expect.element(one.choice).not.toBeInTheDocument();
  expect(onDelete).toHaveBeenCalledOnce();

  await button(one.opener).click();
  await one.choice.hover();
  // Keeps hold of the element itself, so the click sent after Enter goes to the very one that is
  // closing, without a new search or a wait for it to be ready.
  const choice = one.choice.element();
  choice.focus();
  await userEvent.keyboard("{Enter}");
  // A second key would open the menu again on a machine that is slow to send it.
  choice.dispatchEvent(new MouseEvent("click", { bubbles: true }));
  await expect.element(one.choice).not.toBeInTheDocument();
  // The mock isn't reset between rounds: one call from the double click and one from Enter make 2,
  // and a repeat that got through would make 3.
  expect(onDelete).toHaveBeenCalledTimes(2);
});
