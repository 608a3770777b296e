import { PlaceholderPage } from "../placeholder-page.tsx";
import type { WizardProps } from "../process/wizard.ts";

export function ScriptToVideoWizard(_: WizardProps) {
  return <PlaceholderPage name="Script to Video" />;
}
