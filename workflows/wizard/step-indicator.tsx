import { Fragment } from "react";
import { cn, QIconComponent } from "#ui";

interface StepIndicatorProps {
  /** Counted from 1; titles are shown as they are. */
  steps: readonly { id: number; title: string }[];
  currentStep: number;
  className?: string;
}

/** Shows how far the user is in a wizard. */
export function StepIndicator({ steps, currentStep, className }: StepIndicatorProps) {
  return (
    <ol className={cn("flex w-full items-center gap-3", className)}>
      {steps.map(({ id, title }, index) => (
        <Fragment key={id}>
          {index > 0 && (
            <li aria-hidden className="flex-1 border-foreground-tertiary border-t border-dotted" />
          )}
          <li
            aria-current={id === currentStep ? "step" : undefined}
            className={cn(
              "flex items-center gap-2 text-foreground-tertiary",
              currentStep >= id && "font-bold text-foreground",
            )}
          >
            <span
              className={cn(
                "flex size-6 items-center justify-center rounded-full bg-secondary text-xs",
                id === currentStep && "bg-brand text-brand-foreground",
                id < currentStep && "bg-brand-subtle text-brand",
              )}
            >
              {id < currentStep ? (
                <QIconComponent name="lumora_common_system_tick" size={14} />
              ) : (
                id
              )}
            </span>
            {title}
          </li>
        </Fragment>
      ))}
    </ol>
  );
}
