import { type ComponentProps, type Ref, useEffect, useEffectEvent } from "react";
import { useTranslation } from "#i18n";
import { Button, type IconName, Popover, PopoverAnchor, PopoverContent, QIconComponent } from "#ui";
import { AddPopover } from "./add-popover.tsx";
import type { OfferedOperation, WordOperation } from "./offered-operations.ts";

const buttons: Record<WordOperation, { label: string; icon: IconName }> = {
  correct: { label: "Correct", icon: "lumora_common_system_edit" },
  split: { label: "Line break", icon: "lumora_common_system_arrow_enter02" },
  "merge-down": { label: "Merge down", icon: "lumora_common_system_mergedown" },
  delete: { label: "Delete", icon: "lumora_common_system_delete" },
  restore: { label: "Restore", icon: "lumora_common_system_arrow_restore" },
};

interface WordOperationsProps extends Omit<ComponentProps<typeof AddPopover>, "close"> {
  /** The word as it stands in the list. */
  anchor: HTMLElement;
  operations: readonly OfferedOperation[];
  ref: Ref<HTMLDivElement>;
  onClick: (operation: WordOperation) => void;
  closePopup: () => void;
  /** The keyboard is back in the list. */
  onLeave: () => void;
}

/** The bar over the last selected word: what can be done with the selection. */
export function WordOperations({
  anchor,
  operations,
  ref,
  onClick,
  closePopup,
  onLeave,
  ...add
}: WordOperationsProps) {
  const { t } = useTranslation();

  const close = useEffectEvent(closePopup);
  useEffect(() => {
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (!entry.isIntersecting) close();
      },
      // The whole word, but for rounding.
      { threshold: 0.95 },
    );
    observer.observe(anchor);
    return () => observer.disconnect();
  }, [anchor]);

  return (
    <Popover open>
      <PopoverAnchor virtualRef={{ current: anchor }} />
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
