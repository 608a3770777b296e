import {
  type ComponentProps,
  type Ref,
  type RefObject,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from "react";
import { type SourceText, useTranslation } from "#i18n";
import { Button, type IconName, Popover, PopoverAnchor, PopoverContent, QIconComponent } from "#ui";
import { AddPopover } from "./add-popover.tsx";
import { findWordElement } from "./nearest-word.ts";
import type { OfferedOperation, WordOperation } from "./offered-operations.ts";

const buttons: Record<WordOperation, { label: SourceText; icon: IconName }> = {
  correct: { label: "Correct", icon: "lumora_common_system_edit" },
  split: { label: "Line break", icon: "lumora_common_system_arrow_enter02" },
  "merge-down": { label: "Merge down", icon: "lumora_common_system_mergedown" },
  delete: { label: "Delete", icon: "lumora_common_system_delete" },
  restore: { label: "Restore", icon: "lumora_common_system_arrow_restore" },
};

interface WordOperationsProps extends Omit<ComponentProps<typeof AddPopover>, "close"> {
  /** Shows the word. */
  list: RefObject<HTMLElement | null>;
  operations: readonly OfferedOperation[];
  ref: Ref<HTMLDivElement>;
  onClick: (operation: WordOperation) => void;
  closePopup: () => void;
  /** The keyboard is back in the list. */
  onLeave: () => void;
}

/** The bar over the last selected word: what can be done with the selection. */
export function WordOperations({
  list,
  operations,
  ref,
  onClick,
  closePopup,
  onLeave,
  ...add
}: WordOperationsProps) {
  const { t } = useTranslation();

  const anchor = useRef<HTMLElement>(null);
  const close = useEffectEvent(closePopup);
  useLayoutEffect(() => {
    anchor.current = list.current && findWordElement(list.current, add.wordId);
    if (!anchor.current) return;
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (!entry.isIntersecting) close();
      },
      // The whole word, but for rounding.
      { threshold: 0.95 },
    );
    observer.observe(anchor.current);
    return () => observer.disconnect();
  }, [list, add.wordId]);

  return (
    <Popover open>
      <PopoverAnchor virtualRef={anchor} />
      <PopoverContent
        ref={ref}
        side="top"
        sideOffset={8}
        className="flex gap-1 p-1"
        // The list keeps the focus until the keyboard asks for the bar.
        onOpenAutoFocus={(event) => event.preventDefault()}
        onMouseDown={(press) => press.preventDefault()}
        onInteractOutside={(event) => event.preventDefault()}
        onEscapeKeyDown={onLeave}
        onKeyDown={(press) => press.stopPropagation()}
      >
        {operations.map((operation) => {
          if (operation === "add") return <AddPopover key="add" {...add} close={closePopup} />;
          const { label, icon } = buttons[operation];
          return (
            <Button key={operation} variant="ghost" size="sm" onClick={() => onClick(operation)}>
              <QIconComponent name={icon} size={14} />
              {t(label)}
            </Button>
          );
        })}
      </PopoverContent>
    </Popover>
  );
}
