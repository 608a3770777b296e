import { assetsPath, useOpenPage } from "#app";

/** Opens what the AI tools made in the asset library, in a window of its own. */
export function useOpenAiAssets(): () => void {
  const openPage = useOpenPage();
  return () => openPage(`${assetsPath}?tab=AI_TOOLS`);
}
