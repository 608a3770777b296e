import type { ScriptStyle } from "#app/contract";
import { useTranslation } from "#i18n";
import {
  DropdownMenuContent,
  DropdownMenuGroup,
  DropdownMenuItem,
  DropdownMenuLabel,
  DropdownMenuSeparator,
  type IconName,
  QIconComponent,
} from "#ui";

interface ScriptStyleMenuProps {
  /** What opens the menu, and names it. */
  triggerId: string;
  /** Id of the chosen style. */
  value: string;
  builtIn: readonly ScriptStyle[];
  own: readonly ScriptStyle[];
  onChoose: (styleId: string) => void;
  onAdd: () => void;
  onEdit: (style: ScriptStyle) => void;
  onDelete: (style: ScriptStyle) => void;
}

/** The styles to choose from, and what the user can do with the own ones. */
export function ScriptStyleMenu({
  triggerId,
  value,
  builtIn,
  own,
  onChoose,
  onAdd,
  onEdit,
  onDelete,
}: ScriptStyleMenuProps) {
  const { t } = useTranslation();
  return (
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
            onSelect={() => onChoose(id)}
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
          <DropdownMenuItem className="text-brand" onSelect={onAdd}>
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
              onSelect={() => onChoose(style.id)}
            >
              {style.title}
            </DropdownMenuItem>
            <StyleAction
              icon="lumora_common_system_edit"
              label={`${t("Edit")}: ${style.title}`}
              onSelect={() => onEdit(style)}
            />
            <StyleAction
              icon="lumora_common_system_delete"
              label={`${t("Delete")}: ${style.title}`}
              onSelect={() => onDelete(style)}
            />
          </div>
        ))}
      </DropdownMenuGroup>
    </DropdownMenuContent>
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
