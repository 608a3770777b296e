import { type SourceText, useTranslation } from "#i18n";
import { type IconName, QIconComponent, Toggle } from "#ui";
import type { ResultLayout } from "./result-layout.ts";

const layouts: { layout: ResultLayout; icon: IconName; label: SourceText }[] = [
  { layout: "card", icon: "lumora_common_system_layout_card", label: "Cards" },
  { layout: "list", icon: "lumora_common_system_layout_list", label: "List" },
];

interface LayoutSwitchProps {
  layout: ResultLayout;
  onChange: (layout: ResultLayout) => void;
}

/** Shows results as cards or as a list. For the end of a page's header. */
export function LayoutSwitch({ layout, onChange }: LayoutSwitchProps) {
  const { t } = useTranslation();
  return (
    <div className="flex gap-1 justify-self-end">
      {layouts.map(({ layout: own, icon, label }) => (
        <Toggle
          key={own}
          size="sm"
          pressed={own === layout}
          onPressedChange={() => onChange(own)}
          aria-label={t(label)}
        >
          <QIconComponent name={icon} size={16} />
        </Toggle>
      ))}
    </div>
  );
}
