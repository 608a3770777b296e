import { type ComponentType, useState } from "react";
import { useNavigate, useParams } from "react-router";
import { homePath, Redirect } from "#app";
import { type SourceText, useTranslation } from "#i18n";
import { Button, QIconComponent } from "#ui";
import { LongToShortWizard } from "../long-to-short/long-to-short-wizard.tsx";
import { ScriptToVideoWizard } from "../script-to-video/script-to-video-wizard.tsx";
import { LayoutSwitch } from "../wizard/results/layout-switch.tsx";
import type { ResultLayout } from "../wizard/results/result-layout.ts";
import type { WizardProps } from "../wizard/wizard.ts";
import { BackConfirmationPopover } from "./back-confirmation-popover.tsx";

interface Feature {
  title: SourceText;
  Wizard: ComponentType<WizardProps>;
}

/** By the last part of the page's path. */
const features = new Map<string | undefined, Feature>([
  ["script-to-video", { title: "Script to Video", Wizard: ScriptToVideoWizard }],
  ["long-to-short", { title: "Long to short", Wizard: LongToShortWizard }],
]);

/** Hosts the wizards that make videos. */
export function Process() {
  const { feature } = useParams();
  const found = features.get(feature);
  // Another wizard starts with a page of its own.
  return found ? <WizardPage key={feature} {...found} /> : <Redirect to={homePath} />;
}

function WizardPage({ title, Wizard }: Feature) {
  const { t } = useTranslation();
  const [layout, setLayout] = useState<ResultLayout>("list");
  const [canChooseLayout, setCanChooseLayout] = useState(false);
  const [needsConfirmation, setNeedsConfirmation] = useState(false);
  return (
    <div className="flex h-full flex-col">
      <header className="grid h-20 shrink-0 grid-cols-[1fr_auto_1fr] items-center gap-4 border-b px-6">
        <BackButton needsConfirmation={needsConfirmation} />
        <h1 className="font-medium text-lg">{t(title)}</h1>
        {canChooseLayout && <LayoutSwitch layout={layout} onChange={setLayout} />}
      </header>
      <div className="min-h-0 flex-1">
        <Wizard
          layout={layout}
          onStyleShow={setCanChooseLayout}
          onNeedBackConfirm={setNeedsConfirmation}
        />
      </div>
    </div>
  );
}

function BackButton({ needsConfirmation }: { needsConfirmation: boolean }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const [isAsking, setAsking] = useState(false);
  const leave = () => void navigate(homePath);
  return (
    <BackConfirmationPopover
      open={isAsking && needsConfirmation}
      onOpenChange={(open) => (open && !needsConfirmation ? leave() : setAsking(open))}
      onConfirm={leave}
      trigger={
        <Button variant="ghost" className="justify-self-start">
          <QIconComponent name="lumora_common_system_arrow_undo" size={16} />
          {t("Back to dashboard")}
        </Button>
      }
    />
  );
}
