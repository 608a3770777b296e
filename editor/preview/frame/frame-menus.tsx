import { useState } from "react";
import { blockmere } from "../engine/blockmere.ts";
import { PreparationNotice } from "../notices.tsx";
import { AspectRatioMenu } from "./aspect-ratio-menu.tsx";
import { BackgroundMenu } from "./background-menu.tsx";
import type { LayoutMode } from "./layout-mode.ts";

/** What the film is framed by. The menus stand above the preview, where they cover nothing of it. */
export function FrameMenus() {
  const [layout, setLayout] = useState<LayoutMode>("fill");
  return (
    <div className="flex gap-2 px-2 pt-2">
      <AspectRatioMenu onLayoutChange={setLayout} />
      <BackgroundMenu
        visible={layout !== "fill"}
        onSetImage={(image) => blockmere.storeFile(image)}
      />
      <PreparationNotice />
    </div>
  );
}
