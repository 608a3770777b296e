import { type ComponentProps, useId, useRef, useState } from "react";
import { deleteScriptStyle, toast, useLatest } from "#app";
import type { ScriptStyle } from "#app/contract";
import { useTranslation } from "#i18n";
import {
  Button,
  ConfirmAlert,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuGroup,
  DropdownMenuItem,
  DropdownMenuLabel,
  DropdownMenuSeparator,
  DropdownMenuTrigger,
  type IconName,
  QIconComponent,
} from "#ui";
import { ScriptStyleDialog } from "./script-style-dialog.tsx";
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
  const chosen =
    own.find(({ id }) => id === value)?.title ??
    t.global.getText(builtIn.find(({ id }) => id === value)?.title);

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
        <DropdownMenuContent
          align="start"
          aria-labelledby={triggerId}
          className="max-h-[min(25rem,var(--radix-dropdown-menu-content-available-height))] w-200"
        >
          <DropdownMenuGroup>
            <DropdownMenuLabel>{t("Default")}</DropdownMenuLabel>
            <DropdownMenuSeparator />
            {builtIn.map(({ id, title, hook, title_extra }) => (
              <DropdownMenuItem
                key={id}
                isActive={id === value}
                className={id === value ? "bg-hover" : ""}
                onSelect={() => onValueChange(id)}
              >
                <span>
                  {t.global.getText(title)}
                  {hook && (
                    <span className="block text-foreground-tertiary text-xs">
                      {t.global.getText(title_extra)}
                    </span>
                  )}
                </span>
              </DropdownMenuItem>
            ))}
          </DropdownMenuGroup>
          <DropdownMenuGroup>
            <div className="flex items-center justify-between">
              <DropdownMenuLabel>{t("Customize")}</DropdownMenuLabel>
              <DropdownMenuItem className="text-brand" onSelect={() => setEdited({})}>
                <QIconComponent name="lumora_common_system_add1" size={16} />
                {t("Add")}
              </DropdownMenuItem>
            </div>
            <DropdownMenuSeparator />
            {own.map((style) => (
              <div key={style.id} className="group flex">
                <DropdownMenuItem
                  isActive={style.id === value}
                  className={style.id === value ? "min-w-0 flex-1 bg-hover" : "min-w-0 flex-1"}
                  onSelect={() => onValueChange(style.id)}
                >
                  {style.title}
                </DropdownMenuItem>
                <StyleAction
                  icon="lumora_common_system_edit"
                  label={`${t("Edit")}: ${style.title}`}
                  onSelect={() => setEdited({ style })}
                />
                <StyleAction
                  icon="lumora_common_system_delete"
                  label={`${t("Delete")}: ${style.title}`}
                  onSelect={() => setDeleted(style)}
                />
              </div>
            ))}
          </DropdownMenuGroup>
        </DropdownMenuContent>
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

interface StyleActionProps {
  icon: IconName;
  label: string;
  onSelect: () => void;
}

/** Stands beside a style of the user, seen while that is pointed at. */
function StyleAction({ icon, label, onSelect }: StyleActionProps) {
  return (
    <DropdownMenuItem
      aria-label={label}
      className="opacity-0 group-focus-within:opacity-100 group-hover:opacity-100"
      onSelect={onSelect}
    >
      <QIconComponent name={icon} size={16} />
    </DropdownMenuItem>
  );
}
