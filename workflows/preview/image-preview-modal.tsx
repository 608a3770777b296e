/*
 * Shows one picture large in a dialog, with an optional download button and, for several pictures,
 * a row of thumbnails to choose from. The address of the chosen picture is the only state of its
 * own: the large image, the marked thumbnail, the download and its loading sign all follow it.
 * Closing and the outer class name are passed on to the dialog untouched.
 */
import { useState } from "react";
import { useDownload, useErrorToast } from "#app";
import { useTranslation } from "#i18n";
import { Button, cn, QIconComponent } from "#ui";
import { mosaicImage } from "./mosaic-image.ts";
import { ViewerDialog } from "./viewer-dialog.tsx";
import { viewerStage } from "./viewer-look.ts";

/**
 * The addresses in `srcs` have to differ, as each serves as the key of its thumbnail and decides
 * which one is marked. Without `srcs` the list is just `src`, and one picture alone gets no row.
 */
interface ImagePreviewModalProps {
  /** The picture shown first. */
  src: string;
  /** All pictures of the result. */
  srcs?: readonly string[];
  isShowDownload?: boolean;
  /** False for files that don't come from the service's own video pipeline. */
  isDirectlyDownload?: boolean;
  /** Also the file name of a download. */
  title: string;
  onClose: () => void;
  /** Gets the picture that is about to be downloaded. */
  onStartDownload?: (url: string) => void;
  className?: string;
}

/** Shows the pictures of a result over the whole window. */
export function ImagePreviewModal({
  src,
  srcs = [src],
  isShowDownload = false,
  isDirectlyDownload = true,
  title,
  onStartDownload,
  ...frame
}: ImagePreviewModalProps) {
  const { t } = useTranslation();
  const showError = useErrorToast();
  const { isDownloading, downloadFile } = useDownload();
  // `src` counts only on mount; a new value later doesn't change the picture on view.
  const [current, setCurrent] = useState(src);
  const download = () => {
    // The caller hears of the download before it begins, so it is told of one that then fails too;
    // the failure itself goes to the error toast.
    onStartDownload?.(current);
    downloadFile(current, title, isDirectlyDownload).catch(showError);
  };
  return (
    <ViewerDialog title={title} {...frame}>
      <div className={cn(viewerStage, "bg-hover")}>
        <img src={current} alt={title} className="size-full object-contain" />
        {isShowDownload && (
          <Button
            size="icon"
            className="absolute right-3 bottom-3"
            aria-label={t("Download")}
            loading={isDownloading(current)}
            onClick={download}
          >
            <QIconComponent name="lumora_common_system_download" size={24} />
          </Button>
        )}
      </div>
      {srcs.length > 1 && (
        <div className="flex h-20 justify-center gap-3">
          {srcs.map((address, index) => (
            <button
              key={address}
              type="button"
              aria-label={`${t("Image")} ${index + 1}`}
              aria-pressed={address === current}
              className={cn(
                "aspect-square h-full cursor-pointer overflow-hidden rounded-md border-2 border-transparent bg-clip-padding hover:border-border",
                address === current && "border-brand shadow-md hover:border-brand",
              )}
              style={{ backgroundImage: `url("${mosaicImage}")` }}
              onClick={() => setCurrent(address)}
            >
              <img src={address} alt="" className="size-full object-cover" />
            </button>
          ))}
        </div>
      )}
    </ViewerDialog>
  );
}
