import { openWindowOrWarn, WEBSITE_URL, WordmarkLogo } from "#app";
import { useTranslation } from "#i18n";
import { Button } from "#ui";

const CHROME_DOWNLOAD_URL = "https://www.google.com/chrome/";

/** Stands in place of the editor in a browser that can't run it. */
export function BrowserUpgradePage() {
  const { t } = useTranslation();
  const download = () =>
    openWindowOrWarn(CHROME_DOWNLOAD_URL, {
      msg: t(
        "Your browser has blocked the popup. Please enable permissions in your browser settings!",
      ),
    });
  return (
    <div className="flex size-full flex-col items-center justify-center gap-8 px-8 text-center">
      <a href={WEBSITE_URL}>
        <WordmarkLogo />
      </a>
      <p className="text-balance text-lg">
        {t(
          "For a better experience, we recommend upgrading to the latest version of Google Chrome!",
        )}
      </p>
      <Button variant="primary" onClick={download}>
        {t("Download Google Chrome")}
      </Button>
    </div>
  );
}
