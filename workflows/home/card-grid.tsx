import type { ReactNode } from "react";

/** As many columns as fit. */
export function CardGrid({ children }: { children: ReactNode }) {
  return (
    <div className="grid grid-cols-[repeat(auto-fill,minmax(240px,1fr))] gap-6">{children}</div>
  );
}
