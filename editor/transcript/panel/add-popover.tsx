import type { ComponentProps } from "react";
import { useTranslation } from "#i18n";
import {
  Button,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuTrigger,
  QIconComponent,
} from "#ui";
import { AddMenu } from "../../materials/add-menu.tsx";

/** The "Add" button of the operations bar with its menu. */
export function AddPopover(menu: ComponentProps<typeof AddMenu>) {
  const { t } = useTranslation();
  return (
    <DropdownMenu modal={false}>
      <DropdownMenuTrigger asChild>
        <Button variant="ghost" size="sm">
          <QIconComponent name="lumora_common_system_add1" size={14} />
          {t("Add")}
        </Button>
      </DropdownMenuTrigger>
      <DropdownMenuContent side="top" sideOffset={8}>
        <AddMenu {...menu} />
      </DropdownMenuContent>
    </DropdownMenu>
  );
}
