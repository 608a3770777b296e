import { assetsPath, useOpenPage } from "#app";

/** Opens the asset library, which lists every export, in a window beside the editor. */
export function useOpenLibrary(): () => void {
  const openPage = useOpenPage();
  return () => openPage(assetsPath);
}
