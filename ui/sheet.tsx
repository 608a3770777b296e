import { XIcon } from "lucide-react";
import { Dialog as Primitive } from "radix-ui";
import type { ComponentProps } from "react";
import { useTranslation } from "#i18n";
import { cn } from "./cn.ts";
import { overlayLook } from "./dialog.tsx";
import { refuseWhileClosing } from "./refuse-while-closing.ts";
import { useReturnFocus } from "./return-focus.ts";

export const Sheet = Primitive.Root;
export const SheetTrigger = Primitive.Trigger;

const edges = {
  top: "inset-x-0 top-0 border-b data-[state=open]:slide-in-from-top data-[state=closed]:slide-out-to-top",
  right:
    "inset-y-0 right-0 w-3/4 border-l data-[state=open]:slide-in-from-right data-[state=closed]:slide-out-to-right sm:max-w-sm",
  bottom:
    "inset-x-0 bottom-0 border-t data-[state=open]:slide-in-from-bottom data-[state=closed]:slide-out-to-bottom",
  left: "inset-y-0 left-0 w-3/4 border-r data-[state=open]:slide-in-from-left data-[state=closed]:slide-out-to-left sm:max-w-sm",
};

type SheetContentProps = ComponentProps<typeof Primitive.Content> & { side?: keyof typeof edges };

/** A dialog that stands at an edge of the window. */
export function SheetContent(props: SheetContentProps) {
  return (
    <Primitive.Portal>
      <Primitive.Overlay className={overlayLook} />
      <SheetPanel {...props} />
    </Primitive.Portal>
  );
}

function SheetPanel({
  side = "right",
  className,
  children,
  onCloseAutoFocus,
  ...props
}: SheetContentProps) {
  const { t } = useTranslation();
  return (
    <Primitive.Content
      aria-modal
      className={cn(
        "fixed z-50 flex flex-col gap-4 bg-neutral-1 p-6 shadow-lg outline-none duration-200 motion-safe:data-[state=closed]:animate-out motion-safe:data-[state=open]:animate-in",
        edges[side],
        className,
      )}
      onClickCapture={refuseWhileClosing}
      onCloseAutoFocus={useReturnFocus(onCloseAutoFocus)}
      {...props}
    >
      <Primitive.Close className="absolute top-7 right-6 cursor-pointer rounded-sm opacity-70 transition-opacity hover:opacity-100">
        <XIcon className="size-4" />
        <span className="sr-only">{t("Close")}</span>
      </Primitive.Close>
      {children}
    </Primitive.Content>
  );
}
