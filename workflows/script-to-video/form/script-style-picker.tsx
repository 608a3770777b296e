import { type ComponentProps, useId, useRef, useState } from "react";
import { deleteScriptStyle, toast, useLatest } from "#app";
import type { ScriptStyle } from "#app/contract";
import { useTranslation } from "#i18n";
import { Button, ConfirmAlert, DropdownMenu, DropdownMenuTrigger, QIconComponent } from "#ui";
import { ScriptStyleDialog } from "./script-style-dialog.tsx";
import { ScriptStyleMenu } from "./script-style-menu.tsx";
import { useScriptStyles } from "./use-script-styles.ts";

interface ScriptStylePickerProps
  extends Pick<ComponentProps<"button">, "id" | "aria-invalid" | "aria-describedby"> {
  /** Id of a style. */
  value?: string;
  onValueChange: (styleId: string) => void;
}

/** Chooses the style of scripts, and keeps the user's own ones. */
export function ScriptStylePicker({
  value = "auto",
  onValueChange,
  id,
  ...field
}: ScriptStylePickerProps) {
  const { t } = useTranslation();
  const ownId = useId();
  const triggerId = id ?? ownId;
  const { builtIn, own, refetch } = useScriptStyles();
  /** What the dialog is open for: one of the styles, or a new one. */
  const [edited, setEdited] = useState<{ style?: ScriptStyle }>();
  const [deleted, setDeleted] = useState<ScriptStyle>();
  const deletions = useRef(new Set<string>());
  const latestValue = useLatest(value);
  const ownStyle = own.find(({ id }) => id === value);
  const builtInStyle = builtIn.find(({ id }) => id === value);
  const chosen = ownStyle ? ownStyle.title : t.global.getText(builtInStyle?.title);

  const confirmDeletion = async ({ id }: ScriptStyle) => {
    // A double click would report the style that is gone as a failure.
    if (deletions.current.has(id)) return;
    deletions.current.add(id);
    try {
      await deleteScriptStyle({ id });
      await refetch();
    } catch (error) {
      console.error("A script style was not deleted", error);
      toast.error(t("Delete script style failed, please try again later."));
      return;
    } finally {
      deletions.current.delete(id);
    }
    // The user may have gone on to another style.
    setDeleted((last) => (last?.id === id ? undefined : last));
    if (id === latestValue.current) onValueChange("auto");
  };

  return (
    <>
      <DropdownMenu>
        <DropdownMenuTrigger asChild>
          <Button
            {...field}
            id={triggerId}
            type="button"
            aria-label={`${t("Script style")}: ${chosen}`}
            variant="hollow"
            className="w-full justify-between border border-input px-3 outline-none hover:border-brand-hover"
          >
            <span className="truncate">{chosen}</span>
            <QIconComponent name="lumora_common_system_arrowdown_caretdown" size={16} />
          </Button>
        </DropdownMenuTrigger>
        <ScriptStyleMenu
          triggerId={triggerId}
          value={value}
          builtIn={builtIn}
          own={own}
          onChoose={onValueChange}
          onAdd={() => setEdited({})}
          onEdit={(style) => setEdited({ style })}
          onDelete={setDeleted}
        />
      </DropdownMenu>
      {edited && (
        <ScriptStyleDialog
          style={edited.style}
          // A style that is stored late must not close the dialog of the next one.
          onClose={() => setEdited((last) => (last === edited ? undefined : last))}
          onStored={refetch}
        />
      )}
      <ConfirmAlert
        open={deleted !== undefined}
        title={t("Delete")}
        desc={t("It cannot be recovered after deletion. Please confirm.")}
        okText={t("Delete")}
        onCancel={() => setDeleted(undefined)}
        onContinue={() => deleted && void confirmDeletion(deleted)}
      />
    </>
  );
}
