import { motion, useReducedMotion } from "motion/react";
import { createContext, type ReactElement, type ReactNode, use } from "react";
import { useTranslation } from "#i18n";
import { cn } from "#ui";

interface Choice {
  value: string;
  choose: (value: string) => void;
  /** Of one item, in percent. */
  width: number;
}

const ChoiceContext = createContext<Choice | undefined>(undefined);

interface ToggleSwitchProps {
  value: string;
  onChange: (value: string, index: number) => void;
  className?: string;
  /** Behind the chosen item. */
  activeColor?: string;
  children: ReactElement<ToggleSwitchItemProps>[];
}

/** One of a few choices, side by side. */
export function ToggleSwitch({
  value,
  onChange,
  className,
  activeColor = "var(--neutral-1)",
  children,
}: ToggleSwitchProps) {
  const { t } = useTranslation();
  const isCalm = useReducedMotion();
  const values = children.map(({ props }) => props.value);
  const index = values.indexOf(value);
  const width = 100 / values.length;
  const choose = (next: string) => next !== value && onChange(next, values.indexOf(next));
  return (
    <div
      role="tablist"
      aria-label={t("Toggle switch")}
      className={cn("relative flex h-9 shrink-0 rounded-lg bg-neutral-4 text-sm", className)}
    >
      {index >= 0 && (
        <motion.span
          aria-hidden
          className="absolute inset-y-0.75 rounded-md shadow-sm"
          style={{ width: `calc(${width}% - 6px)`, backgroundColor: activeColor }}
          initial={false}
          animate={{ left: `calc(${width * index}% + 3px)` }}
          transition={isCalm ? { duration: 0 } : { type: "spring", stiffness: 300, damping: 30 }}
        />
      )}
      <ChoiceContext value={{ value, choose, width }}>{children}</ChoiceContext>
    </div>
  );
}

interface ToggleSwitchItemProps {
  value: string;
  onClick?: () => void;
  children: ReactNode;
}

export function ToggleSwitchItem({ value, onClick, children }: ToggleSwitchItemProps) {
  const choice = use(ChoiceContext);
  if (!choice) throw new Error("The item stands outside of a ToggleSwitch.");
  return (
    <button
      type="button"
      role="tab"
      aria-selected={value === choice.value}
      aria-controls={`panel-${value}`}
      className="relative cursor-pointer truncate px-2 text-foreground-secondary aria-selected:text-foreground"
      style={{ width: `${choice.width}%` }}
      onClick={() => {
        choice.choose(value);
        onClick?.();
      }}
    >
      {children}
    </button>
  );
}
