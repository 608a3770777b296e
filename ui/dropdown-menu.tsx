/*
 * Gives Radix's dropdown menu the application's look and leaves open state, focus and keyboard
 * handling to Radix. Both popups share the classes in `panel`, and the four kinds of entry share
 * those in `row`. The popups are drawn through a portal, so an ancestor of the trigger that clips
 * its overflow does not cut them off. Their click handler runs in the capture phase, so
 * refuseWhileClosing sees a click before the entry below it does.
 */
import { CheckIcon, ChevronRightIcon, CircleIcon } from "lucide-react";
import { DropdownMenu as Primitive } from "radix-ui";
import type { ComponentProps } from "react";
import { cn } from "./cn.ts";
import { markPress } from "./mark-press.ts";
import { besideTrigger, popupMotion } from "./popup.ts";
import { refuseWhileClosing } from "./refuse-while-closing.ts";
import { styled } from "./styled.tsx";

export const DropdownMenu = Primitive.Root;
export const DropdownMenuGroup = Primitive.Group;
export const DropdownMenuRadioGroup = Primitive.RadioGroup;
export const DropdownMenuSub = Primitive.Sub;

/**
 * The handler stands after the spread and so replaces the caller's onPointerDown, which is not
 * lost because markPress receives it.
 */
export function DropdownMenuTrigger(props: ComponentProps<typeof Primitive.Trigger>) {
  return <Primitive.Trigger {...props} onPointerDown={markPress(props.onPointerDown)} />;
}

const panel = cn(
  popupMotion,
  "z-50 min-w-32 rounded-lg border bg-neutral-2 p-1 text-foreground shadow-lg outline-none",
);
const row =
  "relative flex min-h-8 cursor-pointer select-none items-center gap-2 rounded-md bg-neutral-2 px-2 py-1.5 text-sm outline-none wrap-anywhere data-disabled:pointer-events-none data-highlighted:bg-hover data-disabled:opacity-50 [&>svg]:size-4 [&_svg]:pointer-events-none [&_svg]:shrink-0";
/** A mark of 16 pixels stands in the indent, as an entry's icon would. */
const indent = "pl-8";
/**
 * Starts 8 pixels in and is 16 wide, so it ends at 24 and leaves 8 before the text, which `indent`
 * starts at 32. Being absolute, it needs the `relative` in `row`.
 */
const mark = "absolute left-2 flex size-4 items-center justify-center";

export function DropdownMenuContent({
  className,
  ...props
}: ComponentProps<typeof Primitive.Content>) {
  // The props come last, so a caller can override the placement, but an onClickCapture of its own
  // would also replace refuseWhileClosing. className is taken out first and merged instead. The
  // size limits are the room Radix measured, and a longer menu scrolls within it.
  return (
    <Primitive.Portal>
      <Primitive.Content
        {...besideTrigger}
        onClickCapture={refuseWhileClosing}
        className={cn(
          panel,
          "max-h-(--radix-dropdown-menu-content-available-height) max-w-(--radix-dropdown-menu-content-available-width) overflow-y-auto",
          className,
        )}
        {...props}
      />
    </Primitive.Portal>
  );
}

export const DropdownMenuLabel = styled(
  Primitive.Label,
  "px-2 py-1.5 text-foreground-tertiary text-xs",
);
export const DropdownMenuSeparator = styled(Primitive.Separator, "-mx-1 my-1 h-px bg-border");

export function DropdownMenuItem({
  inset = false,
  isActive = false,
  className,
  children,
  ...props
}: ComponentProps<typeof Primitive.Item> & { inset?: boolean; isActive?: boolean }) {
  // The check covers 16 to 32 pixels from the right edge, and `pr-10` keeps 40 free, so long text
  // ends 8 pixels before it. An entry that is not active gets no aria-current at all, rather than
  // "false".
  return (
    <Primitive.Item
      aria-current={isActive || undefined}
      className={cn(row, inset && indent, isActive && "pr-10", className)}
      {...props}
    >
      {children}
      {isActive && <CheckIcon className="absolute right-4 size-4" />}
    </Primitive.Item>
  );
}

export function DropdownMenuCheckboxItem({
  className,
  children,
  ...props
}: ComponentProps<typeof Primitive.CheckboxItem>) {
  // Radix draws the indicator only while the entry is checked. The indent is there in both states,
  // so the text does not move on a toggle.
  return (
    <Primitive.CheckboxItem className={cn(row, indent, className)} {...props}>
      <span className={mark}>
        <Primitive.ItemIndicator>
          <CheckIcon className="size-4" />
        </Primitive.ItemIndicator>
      </span>
      {children}
    </Primitive.CheckboxItem>
  );
}

export function DropdownMenuRadioItem({
  className,
  children,
  ...props
}: ComponentProps<typeof Primitive.RadioItem>) {
  // The dot shows when this entry's `value` equals that of the surrounding radio group, so the
  // entry holds no state of its own.
  return (
    <Primitive.RadioItem className={cn(row, indent, className)} {...props}>
      <span className={mark}>
        <Primitive.ItemIndicator>
          <CircleIcon className="size-2 fill-current" />
        </Primitive.ItemIndicator>
      </span>
      {children}
    </Primitive.RadioItem>
  );
}

export function DropdownMenuSubTrigger({
  inset = false,
  className,
  children,
  ...props
}: ComponentProps<typeof Primitive.SubTrigger> & { inset?: boolean }) {
  // The open state keeps the row coloured after the highlight has moved on into the submenu.
  return (
    <Primitive.SubTrigger
      className={cn(row, "data-[state=open]:bg-hover", inset && indent, className)}
      {...props}
    >
      {children}
      <ChevronRightIcon className="ml-auto size-4" />
    </Primitive.SubTrigger>
  );
}

export function DropdownMenuSubContent({
  className,
  ...props
}: ComponentProps<typeof Primitive.SubContent>) {
  // Radix sets the side and alignment of a submenu itself, so only the collision padding is taken
  // from besideTrigger.
  return (
    <Primitive.Portal>
      <Primitive.SubContent
        collisionPadding={besideTrigger.collisionPadding}
        onClickCapture={refuseWhileClosing}
        className={cn(panel, className)}
        {...props}
      />
    </Primitive.Portal>
  );
}
