import { useRef, useState } from "react";
import { useInView } from "#app";
import { useTranslation } from "#i18n";
import { cn, QIconComponent } from "#ui";
import { AssetListType } from "../assets/items/asset-list-type.ts";
import { ProjectAssets } from "../assets/project-assets.tsx";
import { AICaptionsDialog } from "../captions/ai-captions-dialog.tsx";
import { EventGuidePopup } from "./event-guide-popup.tsx";
import { FeatureCards } from "./feature-cards.tsx";
import { ToolCards } from "./tool-cards.tsx";
import { useDisplayScale } from "./use-display-scale.ts";

const column = "mx-auto max-w-[1010px]";

/** Where a signed-in user begins: ways to make something, and what was made last. */
export function Home() {
  const { t, rich } = useTranslation();
  const zoom = useDisplayScale();
  const [showsCaptions, setShowsCaptions] = useState(false);
  const [recentCount, setRecentCount] = useState(0);
  const recent = useRef<HTMLDivElement>(null);
  const isRecentInView = useInView(recent, {
    threshold: 0.1,
    rootMargin: "0px 0px -50px 0px",
  });
  const isHintShown = recentCount > 0 && !isRecentInView;
  return (
    <div className="h-full overflow-y-auto px-6">
      <section className="relative flex min-h-full flex-col justify-center pt-6 pb-14">
        <div className={cn(column, "flex w-full flex-col gap-6")} style={{ zoom }}>
          <h1 className="pb-3 text-center font-bold text-4xl">
            {rich("home.hero.slogan", {
              highlight: (content) => (
                <span className="bg-brand-gradient bg-clip-text text-transparent">{content}</span>
              ),
            })}
          </h1>
          <FeatureCards onCaptions={() => setShowsCaptions(true)} />
          <h2 className="pt-1 font-medium">{t("More Tools")}</h2>
          <ToolCards />
        </div>
        <div
          aria-hidden={!isHintShown}
          className={cn(
            "absolute inset-x-0 bottom-4 flex items-center justify-center gap-2 text-foreground-tertiary text-sm transition-opacity duration-300",
            !isHintShown && "opacity-0",
          )}
          style={{ zoom }}
        >
          <QIconComponent name="lumora_common_system_doublearrow_down" size={16} />
          {t("Scroll down to see recent actions")}
        </div>
      </section>
      <div ref={recent}>
        <ProjectAssets
          type={AssetListType.RECENT}
          onItemsCount={setRecentCount}
          className={cn(column, "pb-10")}
          style={{ zoom }}
        />
      </div>
      {showsCaptions && <AICaptionsDialog open onOpenChange={setShowsCaptions} />}
      <EventGuidePopup />
    </div>
  );
}
