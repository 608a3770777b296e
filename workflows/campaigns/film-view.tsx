import { type ReactNode, useEffect, useRef } from "react";
import { loadOnUse, reporter, useDownload, useErrorToast } from "#app";
import { useTranslation } from "#i18n";
import { Button, QIconComponent } from "#ui";
import { useOpenAiAssets } from "../use-open-ai-assets.ts";
import type { Campaign } from "./campaigns.ts";
import type { FilmState } from "./use-campaign-film.ts";

// The player would make the start of the application longer.
const SimplePlayer = loadOnUse(
  async () => (await import("../preview/simple-player.tsx")).SimplePlayer,
);

/** Lies behind what a view has to say. */
function Scene({ picture, children }: { picture: string; children: ReactNode }) {
  return (
    <div className="relative flex size-full flex-col items-center justify-center gap-6 overflow-hidden rounded-lg text-sm">
      <img src={picture} alt="" className="absolute inset-0 size-full object-cover opacity-70" />
      <div className="relative flex flex-col items-center gap-6 text-center">{children}</div>
    </div>
  );
}

interface ProcessingProps {
  campaign: Campaign;
  /** The data of the campaign's animation, once it is there. */
  animation?: object;
}

export function Processing({ campaign, animation }: ProcessingProps) {
  const { t } = useTranslation();
  const openAssets = useOpenAiAssets();
  return (
    <Scene picture={campaign.processingPicture}>
      {campaign.loadingPicture && (
        <img src={campaign.loadingPicture} alt="" className="size-70 rounded-full" />
      )}
      {animation && <Animation data={animation} />}
      <p role="status">
        {t("event.christmas.generating")}{" "}
        <Button variant="link" size="none" className="underline" onClick={openAssets}>
          {t("Assets")}
        </Button>
      </p>
    </Scene>
  );
}

function Animation({ data }: { data: object }) {
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    let stop = () => {};
    let isGone = false;
    const start = async () => {
      const { default: player } = await import("lottie-web/build/player/lottie_light");
      if (!box.current || isGone) return;
      const animation = player.loadAnimation({ container: box.current, animationData: data });
      stop = () => animation.destroy();
    };
    start().catch((error) => console.error("The animation can't be shown:", error));
    return () => {
      isGone = true;
      stop();
    };
  }, [data]);
  return <div ref={box} className="size-32.5" />;
}

export function Failed({ picture }: { picture: string }) {
  const { t } = useTranslation();
  return (
    <Scene picture={picture}>
      <p role="alert">😢 {t("event.christmas.error")}</p>
    </Scene>
  );
}

interface FilmProps {
  campaign: Campaign;
  film: Extract<FilmState, { status: "succeed" }>;
}

export function Film({ campaign, film: { url, type, fileName } }: FilmProps) {
  const { t } = useTranslation();
  const openAssets = useOpenAiAssets();
  const showError = useErrorToast();
  const { isDownloading, downloadFile } = useDownload();
  const download = () => {
    reporter.onEventClick(campaign.downloadEvent, "LUMORA_APP", { url, source: campaign.PAGE_KEY });
    downloadFile(url, fileName, false).catch(showError);
  };
  return (
    <div className="relative size-full overflow-hidden rounded-lg">
      {type === "image" ? (
        <img src={url} alt={fileName} className="size-full object-contain" />
      ) : (
        <SimplePlayer
          src={url}
          concise
          // Its controls leave room for the buttons.
          className="size-full [&_#controller-container]:w-[calc(100%-200px)]"
        />
      )}
      <div className="absolute right-4 bottom-2 flex gap-2">
        <Button onClick={openAssets}>
          {t("Assets")}
          <QIconComponent name="lumora_common_system_arrowright_tree" size={20} />
        </Button>
        <Button
          size="icon"
          aria-label={t("Download")}
          loading={isDownloading(url)}
          onClick={download}
        >
          <QIconComponent name="lumora_common_system_download" size={20} />
        </Button>
      </div>
    </div>
  );
}
