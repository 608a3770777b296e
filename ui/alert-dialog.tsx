/*
 * Gives Radix's alert dialog the look shared with `dialog.tsx` and adds its own handling of clicks
 * and of the focus on closing. The content puts overlay and panel into a portal, and the two
 * buttons inside close it.
 */
import { AlertDialog as Primitive } from "radix-ui";
import type { ComponentProps } from "react";
import { Button } from "./button.tsx";
import { cn } from "./cn.ts";
import {
  DialogFooter,
  dialogDescriptionLook,
  dialogPanelLook,
  dialogTitleLook,
  overlayLook,
} from "./dialog.tsx";
import { refuseWhileClosing } from "./refuse-while-closing.ts";
import { useReturnFocus } from "./return-focus.ts";
import { styled } from "./styled.tsx";

export const AlertDialog = Primitive.Root;
export const AlertDialogTrigger = Primitive.Trigger;
export const AlertDialogFooter = DialogFooter;

/** Closes through its cancel and action buttons only, or by Escape. */
export function AlertDialogContent(props: ComponentProps<typeof Primitive.Content>) {
  return (
    <Primitive.Portal>
      <Primitive.Overlay className={overlayLook} />
      <AlertPanel {...props} />
    </Primitive.Portal>
  );
}

/**
 * A component of its own, because Radix mounts the portal's children only while the dialog is
 * shown, and the hook's life is then tied to that.
 */
function AlertPanel({
  className,
  onCloseAutoFocus,
  ...props
}: ComponentProps<typeof Primitive.Content>) {
  // `className` and `onCloseAutoFocus` are merged with the panel's own; other props come last and
  // replace what is set here.
  return (
    <Primitive.Content
      aria-modal
      className={cn(dialogPanelLook, className)}
      onClickCapture={refuseWhileClosing}
      onCloseAutoFocus={useReturnFocus(onCloseAutoFocus)}
      {...props}
    />
  );
}

export const AlertDialogHeader = styled("div", "flex flex-col gap-2");
export const AlertDialogTitle = styled(Primitive.Title, dialogTitleLook);
export const AlertDialogDescription = styled(Primitive.Description, dialogDescriptionLook);

/**
 * `asChild` passes Radix's closing behaviour to `Button`, instead of nesting two buttons.
 */
export function AlertDialogCancel(props: ComponentProps<typeof Button>) {
  return (
    <Primitive.Cancel asChild>
      <Button {...props} />
    </Primitive.Cancel>
  );
}

export function AlertDialogAction(props: ComponentProps<typeof Button>) {
  return (
    <Primitive.Action asChild>
      <Button {...props} />
    </Primitive.Action>
  );
}
