import { Dialog as Primitive } from "radix-ui";
import { type ComponentProps, useRef } from "react";
import { useTranslation } from "#i18n";
import { cn } from "./cn.ts";
import { QIconComponent } from "./icon.tsx";
import { refuseWhileClosing } from "./refuse-while-closing.ts";
import { useReturnFocus } from "./return-focus.ts";
import { styled } from "./styled.tsx";

export const Dialog = Primitive.Root;
export const DialogTrigger = Primitive.Trigger;
export const DialogPortal = Primitive.Portal;
export const DialogClose = Primitive.Close;

/** Shared by everything that covers the page: dialogs, alerts and side sheets. */
export const overlayLook =
  "fixed inset-0 z-50 bg-mask blur-safe:backdrop-blur-[2px] duration-200 motion-safe:data-[state=open]:animate-in motion-safe:data-[state=closed]:animate-out data-[state=open]:fade-in-0 data-[state=closed]:fade-out-0";

/**
 * Centred below the desktop window's title strip, and scrolls where the window is too small for it.
 * By margins, not by a shift, which would blur the text of a panel of odd height.
 */
export const dialogPanelLook =
  "fixed inset-x-0 top-(--desktop-title-bar-height,0px) bottom-0 z-50 m-auto grid h-fit max-h-[calc(100%-var(--desktop-title-bar-height,0px)-2rem)] w-full max-w-lg grid-cols-1 gap-4 overflow-y-auto rounded-xl border bg-neutral-1 p-6 shadow-lg outline-none duration-200 motion-safe:data-[state=open]:animate-in motion-safe:data-[state=closed]:animate-out data-[state=open]:fade-in-0 data-[state=closed]:fade-out-0 data-[state=open]:zoom-in-95 data-[state=closed]:zoom-out-95 data-[state=open]:slide-in-from-top-[2%] data-[state=closed]:slide-out-to-top-[2%]";

export const dialogTitleLook = "font-semibold text-lg/6";
export const dialogDescriptionLook = "text-foreground-secondary text-sm";
export const closeControlLook =
  "absolute top-6 right-6 cursor-pointer rounded-sm text-foreground-secondary opacity-70 transition-colors hover:text-foreground";

type DialogContentProps = ComponentProps<typeof Primitive.Content> & { hideCloseButton?: boolean };

export function DialogContent({ onPointerDownOutside, ...props }: DialogContentProps) {
  /** Who opens a dialog by a double click doesn't close it by the same, nor takes the focus from it. */
  const isSecondPress = useRef(false);
  return (
    <DialogPortal>
      <Primitive.Overlay
        className={overlayLook}
        onMouseDown={(event) => {
          isSecondPress.current = event.detail > 1;
          if (isSecondPress.current) event.preventDefault();
        }}
      />
      <DialogPanel
        onPointerDownOutside={(event) => {
          onPointerDownOutside?.(event);
          if (isSecondPress.current) event.preventDefault();
        }}
        {...props}
      />
    </DialogPortal>
  );
}

function DialogPanel({
  hideCloseButton = false,
  className,
  children,
  onCloseAutoFocus,
  ...props
}: DialogContentProps) {
  const { t } = useTranslation();
  return (
    <Primitive.Content
      aria-modal
      className={cn(dialogPanelLook, className)}
      onClickCapture={refuseWhileClosing}
      onCloseAutoFocus={useReturnFocus(onCloseAutoFocus)}
      {...props}
    >
      {children}
      {!hideCloseButton && (
        <Primitive.Close className={closeControlLook}>
          <QIconComponent name="lumora_common_system_close" size={24} />
          <span className="sr-only">{t("Close")}</span>
        </Primitive.Close>
      )}
    </Primitive.Content>
  );
}

/** Keeps its text clear of the close control. */
export const DialogHeader = styled("div", "flex flex-col gap-2 pr-8");
export const DialogFooter = styled("div", "flex flex-wrap justify-end gap-3 pt-2");
export const DialogTitle = styled(Primitive.Title, dialogTitleLook);
export const DialogDescription = styled(Primitive.Description, dialogDescriptionLook);
