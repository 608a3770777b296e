import { type SourceText, useTranslation } from "#i18n";
import { Button, DialogTitle, QIconComponent } from "#ui";
import { LayoutSwitch } from "./layout-switch.tsx";
import type { ResultLayout } from "./result-layout.ts";

interface ResultsHeaderProps {
  title: SourceText;
  /** Names the way back. */
  backTitle: SourceText;
  onBack: () => void;
  layout?: ResultLayout;
  onLayoutChange: (layout: ResultLayout) => void;
  isShowLayout?: boolean;
}

export function ResultsHeader({
  title,
  backTitle,
  onBack,
  layout = "list",
  onLayoutChange,
  isShowLayout = false,
}: ResultsHeaderProps) {
  const { t } = useTranslation();
  return (
    <header className="grid h-20 shrink-0 grid-cols-[1fr_auto_1fr] items-center gap-4 border-b px-6">
      <Button type="button" variant="ghost" className="justify-self-start" onClick={onBack}>
        <QIconComponent name="lumora_common_system_arrow_undo" />
        {t(backTitle)}
      </Button>
      <DialogTitle>{t(title)}</DialogTitle>
      {isShowLayout && <LayoutSwitch layout={layout} onChange={onLayoutChange} />}
    </header>
  );
}
