import { useTranslation } from "#i18n";
import { Button, cn, QIconComponent, Tooltip, TooltipContent, TooltipTrigger } from "#ui";
import type { UploadedPicture } from "./use-uploaded-images.ts";

interface ImageTileProps {
  picture: UploadedPicture;
  caption: string;
  isPreviewed: boolean;
  onPreview: () => void;
  onDelete: () => void;
}

/** A small picture with its upload; a click shows it large. */
export function ImageTile({ picture, caption, isPreviewed, onPreview, onDelete }: ImageTileProps) {
  const { t } = useTranslation();
  const { status, errMsg, remoteUrl, originUrl } = picture;
  const tile = (
    <button
      type="button"
      aria-label={errMsg ? `${caption}: ${errMsg}` : caption}
      className="flex size-full cursor-pointer items-center justify-center overflow-hidden rounded-md bg-neutral-4"
      onClick={onPreview}
    >
      {status === "completed" && (
        <>
          <img
            src={remoteUrl ?? originUrl}
            alt=""
            draggable={false}
            className="size-full object-cover"
          />
          <span className="absolute inset-x-0 bottom-0 truncate rounded-b-md bg-black/60 text-center text-[10px] text-white group-hover:hidden">
            {caption}
          </span>
        </>
      )}
      {status === "error" && (
        <QIconComponent name="lumora_common_system_imagegenerationfailed" size={20} />
      )}
      {(status === "preparing" || status === "uploading") && (
        <QIconComponent name="lumora_common_system_loading02" size={16} className="animate-spin" />
      )}
    </button>
  );
  return (
    <li className={cn("group relative size-10 rounded-md", isPreviewed && "ring-2 ring-brand")}>
      {errMsg ? (
        <Tooltip delayDuration={200}>
          <TooltipTrigger asChild>{tile}</TooltipTrigger>
          <TooltipContent>{errMsg}</TooltipContent>
        </Tooltip>
      ) : (
        tile
      )}
      <Button
        type="button"
        size="none"
        aria-label={`${t("Delete")} ${caption}`}
        className="absolute top-0 right-0 size-4 rounded-sm bg-black/70 text-white opacity-0 hover:bg-black focus-visible:opacity-100 group-hover:opacity-100"
        onClick={onDelete}
      >
        <QIconComponent name="lumora_common_system_delete" size={12} />
      </Button>
    </li>
  );
}
