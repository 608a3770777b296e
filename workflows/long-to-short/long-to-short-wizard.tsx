import { PlaceholderPage } from "../placeholder-page.tsx";
import type { WizardProps } from "../process/wizard.ts";

export function LongToShortWizard(_: WizardProps) {
  return <PlaceholderPage name="Long to short" />;
}
