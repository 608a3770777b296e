/*
 * Shows what opens above the page, each behind a button of its own: a dialog, an alert dialog,
 * three confirmations, a sheet and a popover. Most get a trigger and no state from here, so they
 * open and close by themselves. The confirmations have no trigger, which is why Confirmation keeps
 * their state. No button here carries out what its text says; it just opens or closes.
 */
import { useState } from "react";
import {
  AlertDialog,
  AlertDialogAction,
  AlertDialogCancel,
  AlertDialogContent,
  AlertDialogDescription,
  AlertDialogFooter,
  AlertDialogHeader,
  AlertDialogTitle,
  AlertDialogTrigger,
} from "../../alert-dialog.tsx";
import { Button } from "../../button.tsx";
import { ConfirmAlert } from "../../confirm-alert.tsx";
import {
  Dialog,
  DialogClose,
  DialogContent,
  DialogDescription,
  DialogFooter,
  DialogHeader,
  DialogTitle,
  DialogTrigger,
} from "../../dialog.tsx";
import { Popover, PopoverContent, PopoverTrigger } from "../../popover.tsx";
import { Sheet, SheetContent, SheetTrigger } from "../../sheet.tsx";

export function Overlays() {
  // Cancel and Save both sit in a DialogClose, so either one closes the dialog and nothing is
  // stored. The sheet takes its title from the dialog's parts. It has no description, so
  // aria-describedby is passed as undefined and points to none.
  return (
    <div className="flex flex-wrap gap-3">
      <Dialog>
        <DialogTrigger asChild>
          <Button>Dialog</Button>
        </DialogTrigger>
        <DialogContent>
          <DialogHeader>
            <DialogTitle>Rename project</DialogTitle>
            <DialogDescription>The new name shows in the library at once.</DialogDescription>
          </DialogHeader>
          <DialogFooter>
            <DialogClose asChild>
              <Button size="lg">Cancel</Button>
            </DialogClose>
            <DialogClose asChild>
              <Button size="lg" variant="primary">
                Save
              </Button>
            </DialogClose>
          </DialogFooter>
        </DialogContent>
      </Dialog>

      <AlertDialog>
        <AlertDialogTrigger asChild>
          <Button>Alert dialog</Button>
        </AlertDialogTrigger>
        <AlertDialogContent>
          <AlertDialogHeader>
            <AlertDialogTitle>Are you sure you want to switch sites?</AlertDialogTitle>
            <AlertDialogDescription>
              Data and services are not shared between the two sites.
            </AlertDialogDescription>
          </AlertDialogHeader>
          <AlertDialogFooter>
            <AlertDialogCancel>Cancel</AlertDialogCancel>
            <AlertDialogAction variant="primary">Confirm</AlertDialogAction>
          </AlertDialogFooter>
        </AlertDialogContent>
      </AlertDialog>

      <Confirmation type="fatal" />
      <Confirmation type="info" />
      <Confirmation type="warn" />

      <Sheet>
        <SheetTrigger asChild>
          <Button>Sheet</Button>
        </SheetTrigger>
        <SheetContent aria-describedby={undefined}>
          <DialogTitle>Details</DialogTitle>
          <p className="text-foreground-secondary text-sm">A panel at the edge of the window.</p>
        </SheetContent>
      </Sheet>

      <Popover>
        <PopoverTrigger asChild>
          <Button>Popover</Button>
        </PopoverTrigger>
        <PopoverContent className="w-64">A few words beside what they explain.</PopoverContent>
      </Popover>
    </div>
  );
}

/**
 * Pairs a button with a ConfirmAlert of the given type. Each use has its own state, so opening
 * "fatal" leaves "info" and "warn" closed.
 */
function Confirmation({ type }: { type: "fatal" | "info" | "warn" }) {
  const [open, setOpen] = useState(false);
  // Serves both answers. ConfirmAlert shows what open says, so an answer that didn't set it to
  // false would leave the alert standing.
  const close = () => setOpen(false);
  return (
    <>
      <Button onClick={() => setOpen(true)}>Confirm: {type}</Button>
      <ConfirmAlert
        open={open}
        type={type}
        title="Delete project"
        desc="The project and its drafts are removed for good."
        onCancel={close}
        onContinue={close}
      />
    </>
  );
}
