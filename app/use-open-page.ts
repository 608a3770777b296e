import { useTranslation } from "#i18n";
import { openWindowOrWarn } from "./open-window.ts";
import { DEFAULT_NEW_PATH } from "./settings.ts";

/** Opens a page of the application, by its path, in a window of its own. */
export function useOpenPage(): (path: string) => void {
  const { t } = useTranslation();
  return (path) => {
    openWindowOrWarn(`${location.origin}${DEFAULT_NEW_PATH}${path}`, {
      msg: t(
        "Your browser has blocked the popup. Please enable permissions in your browser settings!",
      ),
    });
  };
}
