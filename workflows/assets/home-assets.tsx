import { useRef } from "react";
import { useSearchParams } from "react-router";
import { AssetListType } from "./items/asset-list-type.ts";
import { ProjectAssets } from "./project-assets.tsx";

/** The asset library as a page. */
export function HomeAssets() {
  const [query] = useSearchParams();
  const box = useRef<HTMLDivElement>(null);
  return (
    <div ref={box} className="h-full overflow-y-auto bg-background">
      <ProjectAssets
        type={AssetListType.ASSETS}
        defaultTab={query.get("tab") ?? undefined}
        onScrollToTop={() => box.current?.scrollTo({ top: 0 })}
        className="px-10 pb-10"
      />
    </div>
  );
}
