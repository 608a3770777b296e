/*
 * Shows one picture of a result large, with a row of small ones to choose from when there are
 * several, and a button that saves the chosen one. The chosen index decides everything else: the
 * medium address is shown and dragged, the big one is saved.
 */
import { useState } from "react";
import { useDownload, useErrorToast } from "#app";
import { useTranslation } from "#i18n";
import { Button, cn, QIconComponent, SimpleTooltip, Skeleton } from "#ui";
import { mosaicImage } from "../preview/mosaic-image.ts";
import { AI_TOOL_TABLE } from "./ai-tools.ts";
import { startPictureDrag } from "./result-drag.ts";
import type { TaskResult } from "./task-result.ts";

const mosaic = { backgroundImage: `url("${mosaicImage}")` };

/** The pictures of a finished task, to look at, drag and save. */
export function ResultPictures({ result: { task, images, format } }: { result: TaskResult }) {
  const { t } = useTranslation();
  const { isDownloading, downloadFile } = useDownload();
  const showError = useErrorToast();
  // An index into the images. Should it point past the end of a shorter list, nothing is rendered.
  const [selected, setSelected] = useState(0);
  // Holds an address rather than a flag, so choosing another picture brings the skeleton back
  // without a reset. A failed load sets it too, or the skeleton would stay for good.
  const [loadedUrl, setLoadedUrl] = useState<string>();
  const image = images[selected];
  if (!image) return null;

  const { image_url_medium: shownUrl, image_url_big: url } = image;
  // Asked by address, so the button shows the state of the chosen picture's download.
  const isSaving = isDownloading(url);
  const download = () => {
    // Reported when the download is asked for, before it is known to succeed. A type that is not
    // in the table is passed over.
    AI_TOOL_TABLE.find(({ id }) => id === task.type)?.reportDownload();
    downloadFile(url, `${task.taskName}.${format}`, false).catch(showError);
  };
  return (
    <>
      <div className="relative flex min-h-40 min-w-40 items-center justify-center">
        <SimpleTooltip content={t("guide.dragImg.desc")} side="right" sideOffset={24}>
          <img
            src={shownUrl}
            crossOrigin="anonymous"
            alt="result"
            draggable
            className="max-h-120 max-w-full cursor-grab rounded-lg"
            style={mosaic}
            onDragStart={startPictureDrag}
            onLoad={() => setLoadedUrl(shownUrl)}
            onError={() => setLoadedUrl(shownUrl)}
          />
        </SimpleTooltip>
        {loadedUrl !== shownUrl && <Skeleton className="absolute inset-0 size-full" />}
      </div>
      {images.length > 1 && (
        <div className="flex gap-3">
          {images.map(({ image_url_small: small }, index) => (
            <button
              key={small}
              type="button"
              aria-label={`${t("Image")} ${index + 1}`}
              aria-pressed={index === selected}
              className={cn(
                "size-20 cursor-pointer overflow-hidden rounded-md",
                index === selected && "ring-2 ring-brand",
              )}
              style={mosaic}
              onClick={() => setSelected(index)}
            >
              <img src={small} alt="" className="size-full object-cover" />
            </button>
          ))}
        </div>
      )}
      <Button variant="primary" loading={isSaving} onClick={download}>
        {!isSaving && <QIconComponent name="lumora_common_system_download" size={20} />}
        {t("Download")}
      </Button>
    </>
  );
}
