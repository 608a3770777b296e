import { type CSSProperties, type KeyboardEvent, type MouseEvent, useState } from "react";
import { useTranslation } from "#i18n";
import { Button, cn, QIconComponent } from "#ui";
import { ConfirmPopover } from "./confirm-popover.tsx";

interface Preset {
  /** Look of the sample text. */
  css_style?: CSSProperties;
  /** Address of a picture that fills the card. */
  cover?: string;
}

interface PresetCardProps<Shown extends Preset> {
  preset: Shown;
  isSelected: boolean;
  canEdit?: boolean;
  canDelete?: boolean;
  showAdd?: boolean;
  className?: string;
  onAdd?: (preset: Shown) => void;
  onSelect?: (preset: Shown) => void;
  onEdit?: (preset: Shown) => void;
  onDelete?: (preset: Shown) => Promise<void>;
}

/** A style or a ready-made text to choose. */
export function PresetCard<Shown extends Preset>({
  preset,
  isSelected,
  canEdit = true,
  canDelete = true,
  showAdd = false,
  className,
  onAdd,
  onSelect,
  onEdit,
  onDelete,
}: PresetCardProps<Shown>) {
  const { t } = useTranslation();
  const [isAsking, setAsking] = useState(false);
  const [isDeleting, setDeleting] = useState(false);

  const select = () => {
    if (!isSelected) onSelect?.(preset);
  };
  const edit = () => {
    select();
    onEdit?.(preset);
  };
  const remove = async () => {
    setDeleting(true);
    try {
      await onDelete?.(preset);
      setAsking(false);
    } catch (error) {
      console.error("Delete failed:", error);
    } finally {
      setDeleting(false);
    }
  };

  /** The card itself isn't pressed by it. */
  const alone = (act: () => void) => (press: MouseEvent) => {
    press.stopPropagation();
    act();
  };

  return (
    <div
      {...(onSelect && {
        // It holds buttons, which a button may not.
        role: "button",
        tabIndex: 0,
        "aria-pressed": isSelected,
        onClick: select,
        onKeyDown: (press: KeyboardEvent) => {
          if (press.key === "Enter" && press.target === press.currentTarget) select();
        },
      })}
      className={cn(
        "group/card relative flex h-19.5 items-center justify-center overflow-hidden rounded-lg border-2 border-transparent bg-neutral-3 outline-none transition-colors hover:bg-neutral-4 focus-visible:border-ring",
        onSelect && "cursor-pointer",
        isSelected && "border-brand",
        className,
      )}
    >
      {preset.css_style && (
        <span className="text-2xl" style={preset.css_style}>
          Lumora
        </span>
      )}
      {preset.cover && (
        <img src={preset.cover} alt="" className="absolute inset-0 size-full object-cover" />
      )}
      <div
        className={cn(
          "absolute inset-1 flex flex-col items-end justify-between opacity-0 focus-within:opacity-100 group-hover/card:opacity-100",
          isAsking && "opacity-100",
        )}
      >
        {showAdd && onAdd && (
          <Button size="chevron" aria-label={t("Add")} onClick={alone(() => onAdd(preset))}>
            <QIconComponent name="lumora_common_system_add1" size={14} />
          </Button>
        )}
        <div className="mt-auto flex gap-1">
          {canEdit && (
            <Button size="chevron" aria-label={t("Edit")} onClick={alone(edit)}>
              <QIconComponent name="lumora_common_system_edit" size={14} />
            </Button>
          )}
          {canDelete && onDelete && (
            <ConfirmPopover
              open={isAsking}
              onOpenChange={setAsking}
              question={t("It cannot be recovered after deletion. Please confirm")}
              cancelText={t("Cancel")}
              confirmText={isDeleting ? t("Deleting...") : t("Delete")}
              isWorking={isDeleting}
              onCancel={() => setAsking(false)}
              onConfirm={remove}
            >
              <Button
                size="chevron"
                aria-label={t("Delete")}
                onClick={(press) => press.stopPropagation()}
              >
                <QIconComponent name="lumora_common_system_delete02" size={14} />
              </Button>
            </ConfirmPopover>
          )}
        </div>
      </div>
    </div>
  );
}
