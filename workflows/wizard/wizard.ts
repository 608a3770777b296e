import type { ResultLayout } from "./results/result-layout.ts";

/** What the process page tells a wizard, and hears from it. */
export interface WizardProps {
  /** For the list of results. */
  layout: ResultLayout;
  /** Says whether the user may choose the layout. */
  onStyleShow: (isShown: boolean) => void;
  /** Says whether the user would lose something by leaving. */
  onNeedBackConfirm: (isNeeded: boolean) => void;
}
