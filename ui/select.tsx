import { Check, ChevronDown, ChevronUp } from "lucide-react";
import { Select as SelectPrimitive } from "radix-ui";
import type { ComponentProps, ReactNode } from "react";
import { type SourceText, useTranslation } from "#i18n";
import { cn } from "./cn.ts";
import { QIconComponent } from "./icon.tsx";
import type { IconName } from "./icons/registry.ts";
import { markPress } from "./mark-press.ts";
import { besideTrigger, popupMotion } from "./popup.ts";
import { styled } from "./styled.tsx";

export const Select = SelectPrimitive.Root;
export const SelectValue = SelectPrimitive.Value;

export function SelectTrigger({
  className,
  children,
  onPointerDown,
  ...rest
}: ComponentProps<typeof SelectPrimitive.Trigger>) {
  return (
    <SelectPrimitive.Trigger
      {...rest}
      onPointerDown={markPress(onPointerDown)}
      className={cn(
        "flex h-10 w-full cursor-pointer items-center justify-between gap-2 rounded-md border border-input bg-background px-3 text-left text-foreground text-sm transition-colors hover:border-brand-hover disabled:cursor-not-allowed disabled:border-input disabled:opacity-50 aria-invalid:border-negative data-placeholder:text-muted-foreground data-[state=open]:border-brand-active [&>span]:line-clamp-1",
        className,
      )}
    >
      {children}
      <SelectPrimitive.Icon asChild>
        <ChevronDown className="size-4 shrink-0 opacity-50" />
      </SelectPrimitive.Icon>
    </SelectPrimitive.Trigger>
  );
}

interface SelectContentProps extends ComponentProps<typeof SelectPrimitive.Content> {
  /** Stand above and below the list and don't scroll with it. */
  staticHeader?: ReactNode;
  staticBottom?: ReactNode;
  viewPortClassName?: string;
}

const scrollButton = "flex h-6 items-center justify-center text-foreground-tertiary";

export function SelectContent({
  position = "popper",
  staticHeader,
  staticBottom,
  viewPortClassName,
  className,
  children,
  ...rest
}: SelectContentProps) {
  return (
    <SelectPrimitive.Portal>
      <SelectPrimitive.Content
        {...besideTrigger}
        {...rest}
        position={position}
        className={cn(
          "z-50 max-h-[min(24rem,var(--radix-select-content-available-height,24rem))] min-w-32 max-w-[min(max(24rem,var(--radix-select-trigger-width,24rem)),calc(100vw-2rem))] overflow-hidden rounded-md border bg-neutral-2 text-foreground shadow-lg outline-none",
          popupMotion,
          position === "popper" && "min-w-[max(8rem,var(--radix-select-trigger-width))]",
          className,
        )}
      >
        {staticHeader}
        <SelectPrimitive.ScrollUpButton className={scrollButton}>
          <ChevronUp className="size-4" />
        </SelectPrimitive.ScrollUpButton>
        <SelectPrimitive.Viewport className={cn("p-1", viewPortClassName)}>
          {children}
        </SelectPrimitive.Viewport>
        <SelectPrimitive.ScrollDownButton className={scrollButton}>
          <ChevronDown className="size-4" />
        </SelectPrimitive.ScrollDownButton>
        {staticBottom}
      </SelectPrimitive.Content>
    </SelectPrimitive.Portal>
  );
}

/** A plain caption: the primitive's own would have to stand in a group. */
export const SelectLabel = styled("div", "px-2 py-1.5 font-semibold text-sm");

/** One row of a list; the current one is marked, under the pointer or by the keyboard. */
export const selectRow =
  "flex w-full cursor-pointer select-none items-center gap-2 rounded-sm px-2 py-1.5 text-sm outline-none wrap-anywhere data-disabled:pointer-events-none data-highlighted:bg-hover data-disabled:opacity-50";

export function SelectItem({
  className,
  children,
  ...rest
}: ComponentProps<typeof SelectPrimitive.Item>) {
  return (
    <SelectPrimitive.Item {...rest} className={cn(selectRow, "justify-between", className)}>
      <SelectPrimitive.ItemText>{children}</SelectPrimitive.ItemText>
      <SelectPrimitive.ItemIndicator>
        <Check className="size-4" />
      </SelectPrimitive.ItemIndicator>
    </SelectPrimitive.Item>
  );
}

interface SelectItemIconRightProps extends ComponentProps<typeof SelectPrimitive.Item> {
  desc?: string;
}

/** An item with a remark after its label, and its tick at the very edge. */
export function SelectItemIconRight({
  desc,
  className,
  children,
  ...rest
}: SelectItemIconRightProps) {
  return (
    // The remark has several lines before a word of the label is broken.
    <SelectPrimitive.Item
      {...rest}
      className={cn(selectRow, "wrap-break-word relative pr-8", className)}
    >
      <SelectPrimitive.ItemText>{children}</SelectPrimitive.ItemText>
      {desc && <span className="text-foreground-tertiary">{desc}</span>}
      <SelectPrimitive.ItemIndicator className="absolute top-1/2 right-2 -translate-y-1/2">
        <Check className="size-4" />
      </SelectPrimitive.ItemIndicator>
    </SelectPrimitive.Item>
  );
}

export const SelectSeparator = styled(SelectPrimitive.Separator, "-mx-1 my-1 h-px bg-border");

type RootProps = ComponentProps<typeof SelectPrimitive.Root>;
interface SimpleSelectProps
  extends Omit<ComponentProps<typeof SelectPrimitive.Trigger>, "value" | "name" | "children">,
    Pick<RootProps, "value" | "name" | "onValueChange"> {
  /** `text` is the same in all languages; else the value is shown. */
  options: readonly { value: string; label?: SourceText; text?: string; iconName?: IconName }[];
  placeholder?: string;
}

/** A select in one piece: everything that isn't named above is for the trigger. */
export function SimpleSelect({
  options,
  placeholder,
  value,
  name,
  onValueChange,
  disabled,
  ...trigger
}: SimpleSelectProps) {
  const { t } = useTranslation();
  return (
    <Select value={value} name={name} onValueChange={onValueChange} disabled={disabled}>
      <SelectTrigger {...trigger}>
        <SelectValue placeholder={placeholder} />
      </SelectTrigger>
      <SelectContent>
        {options.map(({ value, label, text = value, iconName }) => (
          <SelectItem key={value} value={value}>
            <span className={cn(iconName && "flex items-center gap-2")}>
              {iconName && <QIconComponent name={iconName} size={16} />}
              {label ? t(label) : text}
            </span>
          </SelectItem>
        ))}
      </SelectContent>
    </Select>
  );
}
