/*
 * Sets icons and buttons into the frame of Input by passing them as its children. A press on the
 * clear button empties the DOM element and sends an input event, so the change takes the same path
 * as typing: Input shows the new text and then calls the caller's onChange. The caller's ref and
 * the clear button share one element, held in a ref of this component.
 */
import { type MouseEvent, type ReactNode, useImperativeHandle, useRef } from "react";
import { useTranslation } from "#i18n";
import { Button } from "./button.tsx";
import { cn } from "./cn.ts";
import { QIconComponent } from "./icon.tsx";
import { Input, type InputProps } from "./input.tsx";

interface InputWithIconProps extends Omit<InputProps, "children"> {
  startIcon?: ReactNode;
  /** Inside a button, so it needs a text, if only for screen readers. */
  endIcon?: ReactNode;
  /** The end icon was pressed. */
  onIconClick?: () => void;
  allowClear?: boolean;
}

/** Empties the field as if the user had done so, which reports the change. */
function clearField(field: HTMLInputElement) {
  // React puts its own value setter on the element to remember the last value. Writing through the
  // prototype's setter goes round that memory, so the event below counts as a change; with a plain
  // assignment React would drop it.
  const nativeValue = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value");
  nativeValue?.set?.call(field, "");
  // React listens at the root, so the event has to bubble to be heard. A field that is already
  // empty reports nothing.
  field.dispatchEvent(new Event("input", { bubbles: true }));
}

export function InputWithIcon({
  startIcon,
  endIcon,
  onIconClick,
  allowClear = false,
  className,
  ref,
  ...rest
}: InputWithIconProps) {
  const { t } = useTranslation();
  const field = useRef<HTMLInputElement>(null);
  // The component needs the element for itself, so the caller's ref is given the same one from
  // here.
  useImperativeHandle<HTMLInputElement | null, HTMLInputElement | null>(
    ref,
    () => field.current,
    [],
  );

  const clear = (event: MouseEvent) => {
    event.stopPropagation();
    if (field.current) clearField(field.current);
  };

  // The right padding grows with the buttons: pr-8 for one, pr-14 for both, when the clear button
  // moves from right-1 to right-8 to leave room for the end icon. The end icon goes by the
  // caller's value, not by the text in the element, so it can be pressed only while that value
  // isn't empty.
  return (
    <Input
      {...rest}
      ref={field}
      className={cn(
        "border-neutral-5 bg-transparent",
        startIcon && "pl-8",
        allowClear && "pr-8",
        endIcon && (allowClear ? "pr-14" : "pr-8"),
        className,
      )}
    >
      {startIcon && (
        <span className="pointer-events-none absolute top-1/2 left-3 -translate-y-1/2">
          {startIcon}
        </span>
      )}
      {allowClear && (
        <Button
          type="button"
          variant="close"
          size="none"
          aria-label={t("Clear")}
          disabled={rest.disabled || rest.readOnly}
          onClick={clear}
          className={cn(
            "absolute top-1/2 size-5.5 -translate-y-1/2 opacity-40 transition-opacity duration-300 hover:opacity-60",
            endIcon ? "right-8" : "right-1",
          )}
        >
          <QIconComponent name="lumora_common_system_delete_closesurface" size={16} />
        </Button>
      )}
      {endIcon && (
        <Button
          type="button"
          variant="icon"
          size="none"
          disabled={!rest.value}
          onClick={onIconClick}
          className="absolute top-1/2 right-2 size-5.5 -translate-y-1/2"
        >
          {endIcon}
        </Button>
      )}
    </Input>
  );
}
