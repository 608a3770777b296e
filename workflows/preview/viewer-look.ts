/** The size of what shows a result over the whole window. */
export const viewerPanel =
  "[--viewer-width:max(500px,min(1000px,80svh*10/7,100vw-2rem))] h-[calc(var(--viewer-width)*0.7)] w-(--viewer-width)";

/** Where its film or picture lies. */
export const viewerStage =
  "relative min-h-0 flex-1 overflow-hidden rounded-lg border border-dashed";
