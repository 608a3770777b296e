import { assetsPath, DEFAULT_NEW_PATH, openWindowOrWarn } from "#app";
import { useTranslation } from "#i18n";

/** Opens the asset library, which lists every export, in a window beside the editor. */
export function useOpenLibrary(): () => void {
  const { t } = useTranslation();
  return () => {
    openWindowOrWarn(window.location.origin + DEFAULT_NEW_PATH + assetsPath, {
      msg: t(
        "Your browser has blocked the popup. Please enable permissions in your browser settings!",
      ),
    });
  };
}
