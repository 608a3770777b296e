import type { ReactNode } from "react";

interface StyleFieldProps {
  label: string;
  /** Beside the label. */
  extra?: ReactNode;
  children?: ReactNode;
}

/** One attribute of the captions. */
export function StyleField({ label, extra, children }: StyleFieldProps) {
  return (
    <div className="flex flex-col gap-2 px-6 py-3">
      <div className="flex items-center justify-between text-foreground-secondary">
        {label}
        {extra}
      </div>
      {children}
    </div>
  );
}
