import type { ReactNode } from "react";
import { keepPageStill } from "#app";
import { cn } from "#ui";
import { PlayerManagerProvider } from "../../preview/player-manager.tsx";
import type { ResultLayout } from "./result-layout.ts";

/** Lays out results, of which one plays at a time. */
export function ResultFrame({ layout, children }: { layout: ResultLayout; children: ReactNode }) {
  return (
    <PlayerManagerProvider>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only keeps keys from scrolling. */}
      <div
        className={cn(
          "grid justify-center gap-5 px-30 py-4",
          layout === "card" ? "grid-cols-[repeat(auto-fit,285px)]" : "grid-cols-[800px]",
        )}
        onKeyDown={keepPageStill}
      >
        {children}
      </div>
    </PlayerManagerProvider>
  );
}
