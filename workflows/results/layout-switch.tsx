import { useTranslation } from "#i18n";
import { QIconComponent, ToggleGroup, ToggleGroupItem } from "#ui";
import type { ResultLayout } from "./result-layout.ts";

interface LayoutSwitchProps {
  layout: ResultLayout;
  onLayoutChange: (layout: ResultLayout) => void;
}

/** Shows results as cards or as a list. */
export function LayoutSwitch({ layout, onLayoutChange }: LayoutSwitchProps) {
  const { t } = useTranslation();
  const change = (next: string) => {
    if (next === "card" || next === "list") onLayoutChange(next);
  };
  return (
    <ToggleGroup type="single" value={layout} onValueChange={change}>
      <ToggleGroupItem value="card" aria-label={t("Cards")}>
        <QIconComponent name="lumora_common_system_layout_card" size={16} />
      </ToggleGroupItem>
      <ToggleGroupItem value="list" aria-label={t("List")}>
        <QIconComponent name="lumora_common_system_layout_list" size={16} />
      </ToggleGroupItem>
    </ToggleGroup>
  );
}
