/*
 * Lets the user choose several values from a drop-down list, with optional adding, deleting and
 * Select All. The owner holds the options and the selection: MultiSelect derives the trigger's
 * text and the ticks from them, and a press that is allowed hands a whole new array to onChange.
 * The list is made of Row elements instead of the select's own items, so it stays open while rows
 * are pressed but needs its own keyboard movement. moveByKeyboard provides that by focusing and
 * clicking the elements in the page, and Row sorts out clicks, touches and the delete button.
 */
import {
  type ComponentProps,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type TouchEvent,
  useRef,
} from "react";
import { useTranslation } from "#i18n";
import { Button } from "./button.tsx";
import { Checkbox } from "./checkbox.tsx";
import { cn } from "./cn.ts";
import { QIconComponent } from "./icon.tsx";
import { InputWithButton } from "./input-with-button.tsx";
import { type MultiSelectOption, selectAllState, toggleChoice } from "./multi-select-choice.ts";
import { Select, SelectContent, SelectTrigger, selectRow } from "./select.tsx";

/** What a form hands to its control. */
type TriggerProps = Pick<
  ComponentProps<typeof SelectTrigger>,
  "id" | "ref" | "onBlur" | "aria-invalid" | "aria-describedby"
>;

export interface MultiSelectProps
  extends Omit<ComponentProps<typeof Select>, "value" | "onValueChange" | "children">,
    TriggerProps {
  options: readonly MultiSelectOption[];
  value: readonly string[];
  onChange: (value: string[]) => void;
  /** The most values that may be chosen one by one. */
  limit?: number;
  allowAdd?: boolean;
  onAddOption?: (text: string) => void;
  allowDelete?: boolean;
  onDeleteOption?: (value: string) => void;
  allowSelectAll?: boolean;
  /** What follows an option's label. */
  itemsSuffix?: (value: string) => ReactNode;
  /** Stands in for the list when there are no options. */
  empty?: ReactNode;
  placeholder?: string;
  footer?: ReactNode;
  className?: string;
}

export function MultiSelect({
  options,
  value,
  onChange,
  limit,
  allowAdd = false,
  onAddOption,
  allowDelete = false,
  onDeleteOption,
  allowSelectAll = false,
  itemsSuffix,
  empty,
  placeholder = "input text",
  footer,
  className,
  id,
  ref,
  onBlur,
  "aria-invalid": isInvalid,
  "aria-describedby": describedBy,
  ...rest
}: MultiSelectProps) {
  const { t } = useTranslation();
  const allState = selectAllState(options, value);
  // In the order of the options, not of the choosing, and without the disabled ones. When no label
  // is left this is an empty string, which makes the trigger fall back to the placeholder.
  const chosenLabels = options
    .filter((option) => !option.disabled && value.includes(option.value))
    .map((option) => option.label)
    .join(", ");

  const toggle = (pressed: string) => {
    const next = toggleChoice(options, value, pressed, limit);
    // Undefined means that the limit forbids the press, and the owner hears nothing. An empty
    // array is truthy, so letting go of the last value is still reported.
    if (next) onChange(next);
  };

  // Select All treats "indeterminate" like true: with one of four chosen a press clears the
  // selection, and only from none does it choose all. It goes past toggleChoice, so the limit has
  // no say there.
  return (
    <Select {...rest}>
      <SelectTrigger
        id={id}
        ref={ref}
        onBlur={onBlur}
        aria-invalid={isInvalid}
        aria-describedby={describedBy}
        className={cn("h-auto min-h-10 bg-neutral-2 py-2 [&>span]:line-clamp-none", className)}
      >
        <span className={chosenLabels ? "text-foreground" : "text-foreground-tertiary"}>
          {chosenLabels || placeholder}
        </span>
      </SelectTrigger>
      <SelectContent
        aria-multiselectable
        viewPortClassName="max-h-75"
        // On the way down: the text field keeps its keys to itself.
        onKeyDownCapture={moveByKeyboard}
        staticHeader={
          <>
            {allowAdd && (
              <InputWithButton
                variant="add"
                aria-label={t("Add")}
                className="p-1"
                onClick={onAddOption}
              />
            )}
            {allowSelectAll && (
              <div className="border-b p-1">
                <Row
                  checked={allState}
                  onPress={() => onChange(allState ? [] : options.map((option) => option.value))}
                >
                  {t("Select All")}
                </Row>
              </div>
            )}
          </>
        }
        staticBottom={footer}
      >
        {options.length === 0 && (
          <div className="px-2 py-1.5 text-foreground-tertiary text-sm">{empty}</div>
        )}
        {options.map((option) => (
          <Row
            key={option.value}
            checked={value.includes(option.value)}
            onPress={() => toggle(option.value)}
            onDelete={allowDelete ? () => onDeleteOption?.(option.value) : undefined}
          >
            {option.label} {itemsSuffix?.(option.value)}
          </Row>
        ))}
      </SelectContent>
    </Select>
  );
}

/** The select moves by itself only among items of its own, which close the list when chosen. */
function moveByKeyboard(event: KeyboardEvent<HTMLDivElement>) {
  const places = [...event.currentTarget.querySelectorAll<HTMLElement>("input, [role=option]")];
  // -1 when none has the focus: ArrowDown then goes to the first place, while ArrowUp asks for
  // index -2 and moves nothing. Past the last place there is nothing either, so the movement
  // doesn't wrap around.
  const current = places.findIndex((place) => place.matches(":focus"));
  // The arrows lead out of the text field, but Home, End, Enter and the space bar stay with it.
  const isTyping = event.target instanceof HTMLInputElement;
  // Keys pressed while an input method composes text belong to it, arrows and Enter included.
  if (event.nativeEvent.isComposing) return;
  if (event.key === "ArrowDown") places[current + 1]?.focus();
  else if (event.key === "ArrowUp") places[current - 1]?.focus();
  else if (isTyping || current < 0) return;
  else if (event.key === "Home") places[0]?.focus();
  else if (event.key === "End") places.at(-1)?.focus();
  else if (event.key === "Enter" || event.key === " ") places[current]?.click();
  else return;
  // Reached only by the keys handled above; it keeps the arrows and the space bar from scrolling
  // the list as well.
  event.preventDefault();
}

interface RowProps {
  checked: boolean | "indeterminate";
  onPress: () => void;
  onDelete?: () => void;
  children: ReactNode;
}

function Row({ checked, onPress, onDelete, children }: RowProps) {
  const { t } = useTranslation();
  // A ref, since it changes during a touch and nothing drawn depends on it.
  const isScrolling = useRef(false);

  const endTouch = (event: TouchEvent) => {
    // The finger moved, so this was a scroll and no choice.
    if (isScrolling.current) return;
    // Or a click would follow and take the choice back.
    event.preventDefault();
    onPress();
  };

  // Serves both the click and the touchend of the button. Without stopPropagation the row around
  // it would take the same event as a press and toggle the option; preventDefault on touchend
  // holds back the click that would delete a second time.
  const remove = (event: MouseEvent | TouchEvent) => {
    event.stopPropagation();
    event.preventDefault();
    onDelete?.();
  };

  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the list presses the focused row
    <div
      role="option"
      aria-selected={checked === true}
      tabIndex={-1}
      className={cn(selectRow, "group/row hover:bg-hover focus:bg-hover")}
      onClick={onPress}
      onTouchStart={() => {
        isScrolling.current = false;
      }}
      onTouchMove={() => {
        isScrolling.current = true;
      }}
      onTouchEnd={endTouch}
    >
      <Checkbox
        checked={checked}
        tabIndex={-1}
        aria-hidden
        className="pointer-events-none size-4.5"
      />
      <span className="grow">{children}</span>
      {onDelete && (
        <Button
          type="button"
          variant="close"
          size="none"
          tabIndex={-1}
          aria-label={t("Delete")}
          className="invisible group-hover/row:visible group-focus/row:visible"
          onClick={remove}
          onTouchEnd={remove}
        >
          <QIconComponent name="lumora_common_system_delete" size={16} />
        </Button>
      )}
    </div>
  );
}
