import { assetsPath, DEFAULT_NEW_PATH, openWindowOrWarn } from "#app";
import { useTranslation } from "#i18n";

/** Opens what the AI tools made in the asset library, in a window of its own. */
export function useOpenAiAssets(): () => void {
  const { t } = useTranslation();
  return () => {
    openWindowOrWarn(`${location.origin}${DEFAULT_NEW_PATH}${assetsPath}?tab=AI_TOOLS`, {
      msg: t(
        "Your browser has blocked the popup. Please enable permissions in your browser settings!",
      ),
    });
  };
}
