import { formatDuration } from "#app";
import { type SourceText, useTranslation } from "#i18n";
import {
  Button,
  Checkbox,
  cn,
  type IconName,
  QIconComponent,
  Tooltip,
  TooltipContent,
  TooltipTrigger,
} from "#ui";
import { isVideoMaterial, type Material } from "./read-material.ts";

interface MaterialTileProps {
  material: Material;
  onToggle: () => void;
  onPreview: () => void;
  onDelete: () => void;
}

/** A material with its picture and its upload. A click selects it once it is stored. */
export function MaterialTile({ material, onToggle, onPreview, onDelete }: MaterialTileProps) {
  const { t } = useTranslation();
  const { status, progress, thumbnail, duration, originName, errMsg, checked } = material;
  const isCompleted = status === "completed";
  const picture = (
    // biome-ignore lint/a11y/noLabelWithoutControl: its checkbox comes with the end of the upload
    <label
      className={cn(
        "relative flex size-full items-center justify-center",
        isCompleted && "cursor-pointer",
      )}
    >
      {thumbnail ? (
        <img src={thumbnail} alt="" className="absolute size-full object-cover" />
      ) : (
        <QIconComponent name={iconOf(material)} size={24} className="text-foreground" />
      )}
      {isCompleted && (
        <Checkbox
          checked={checked}
          onCheckedChange={onToggle}
          aria-label={originName}
          className="absolute top-1 left-1"
        />
      )}
      {(status === "preparing" || status === "uploading") && (
        <span className={cn(veil, "bg-black/50")}>
          <QIconComponent name="lumora_common_system_loading" size={20} className="animate-spin" />
          {status === "uploading" && `${Math.round(progress)}%`}
        </span>
      )}
      {errMsg && (
        <span
          role="alert"
          aria-label={`${originName}: ${t(errMsg)}`}
          className={cn(veil, "bg-black/70")}
        >
          <QIconComponent name="lumora_common_system_imagegenerationfailed" size={24} />
        </span>
      )}
      {duration !== undefined && (
        <span className="absolute right-1 bottom-1 rounded-sm bg-black/60 px-1 tabular-nums">
          {formatDuration(duration)}
        </span>
      )}
    </label>
  );
  return (
    <li className="group relative size-20 overflow-hidden rounded-md bg-neutral-4 text-white text-xs">
      {errMsg ? (
        <Tooltip delayDuration={200}>
          <TooltipTrigger asChild>{picture}</TooltipTrigger>
          <TooltipContent>{t(errMsg)}</TooltipContent>
        </Tooltip>
      ) : (
        picture
      )}
      <span className="absolute top-1 right-1 flex gap-1 opacity-0 focus-within:opacity-100 group-hover:opacity-100">
        {isCompleted && (
          <TileButton icon="lumora_common_system_expend2" label="Preview" onClick={onPreview} />
        )}
        <TileButton icon="lumora_common_system_delete" label="Delete" onClick={onDelete} />
      </span>
    </li>
  );
}

/** Over the picture. */
const veil = "absolute inset-0 flex flex-col items-center justify-center gap-1 tabular-nums";

const iconOf = (material: Material): IconName =>
  isVideoMaterial(material) ? "lumora_common_system_video" : "lumora_common_system_picture_photo";

interface TileButtonProps {
  icon: IconName;
  label: SourceText;
  onClick: () => void;
}

function TileButton({ icon, label, onClick }: TileButtonProps) {
  const { t } = useTranslation();
  return (
    <Button
      type="button"
      size="none"
      aria-label={t(label)}
      className="size-5 rounded-sm bg-black/60 text-white hover:bg-black"
      onClick={onClick}
    >
      <QIconComponent name={icon} size={14} />
    </Button>
  );
}
