import type { ReactNode } from "react";

/** What is wrong with the field above. It keeps its room, so nothing moves when a text appears. */
export function FieldTip({ tips, id }: { tips: ReactNode; id?: string }) {
  return (
    <div id={id} aria-live="polite" className="min-h-11 min-w-0 flex-1 pt-1.5">
      <p className="line-clamp-2 text-negative text-xs">{tips}</p>
    </div>
  );
}
