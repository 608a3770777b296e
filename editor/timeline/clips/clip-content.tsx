import { useTranslation } from "#i18n";
import { cn, type IconName, QIconComponent, Skeleton } from "#ui";
import type { FilmClip, StickerClip, TrackClip } from "../../model/track-model.ts";
import { NARROW_CLIP, THUMBNAIL_HEIGHT } from "../scale/sizes.ts";
import type { RowKind } from "../tracks/rows.ts";
import { FilmThumbnails } from "./film-thumbnails.tsx";
import { mediaAddress } from "./media-address.ts";
import { TeardropHoverCard } from "./teardrop-hover-card.tsx";
import { useFirstPicture } from "./use-first-picture.ts";

/** The part of a clip that is drawn. */
interface ClipView {
  /** In pixels from the clip's left edge. */
  from: number;
  to: number;
  /** Pixels for each second. */
  scale: number;
}

interface ClipContentProps {
  kind: RowKind;
  clip: TrackClip;
  view: ClipView;
  /** Of the whole clip, in pixels. */
  width: number;
}

/** What is seen of a clip on the timeline. */
export function ClipContent({ kind, clip, view, width }: ClipContentProps) {
  if (!("path" in clip)) {
    const { text = "" } = clip.base.compInfo.layerInfos[0].textInfo;
    return <Label icon="lumora_common_system_text03" text={text} />;
  }
  if (clip.type === "audio") {
    const icon = kind === "music" ? "lumora_common_system_music02" : "lumora_common_system_sound";
    return <Label icon={icon} text={clip.name} />;
  }
  if (kind === "main") return <MainContent clip={clip} view={view} />;
  return <AddedPicture kind={kind} clip={clip} isNarrow={width <= NARROW_CLIP} />;
}

function Label({ icon, text }: { icon: IconName; text: string }) {
  return (
    // Of a narrow clip's text, little is seen.
    <span title={text} className="flex h-full items-center gap-1.5 px-1.5 text-xs">
      <QIconComponent name={icon} size={14} className="shrink-0" />
      <span className="truncate">{text}</span>
    </span>
  );
}

function MainContent({ clip, view }: { clip: FilmClip | StickerClip; view: ClipView }) {
  if (clip.type === "image") {
    const backgroundImage = `url("${mediaAddress(clip.path)}")`;
    const style = { height: THUMBNAIL_HEIGHT, backgroundImage };
    return <div style={style} className="bg-contain bg-repeat-x" />;
  }
  return <FilmThumbnails clip={clip} {...view} />;
}

interface AddedPictureProps {
  kind: RowKind;
  clip: FilmClip | StickerClip;
  isNarrow: boolean;
}

/** B-roll, a photo or a sticker. */
function AddedPicture({ kind, clip, isNarrow }: AddedPictureProps) {
  const { t } = useTranslation();
  const { picture, hasFailed } = useFirstPicture(clip);
  if (!picture) {
    const icon =
      clip.type === "video" ? "lumora_common_system_broll" : "lumora_common_system_picture_photo";
    const state = <Label icon={icon} text={t(hasFailed ? "Can't be loaded" : "Loading")} />;
    return hasFailed ? state : <Skeleton className="size-full">{state}</Skeleton>;
  }
  const isSticker = kind === "sticker";
  const look = isSticker ? "size-4 object-contain" : "size-5 rounded-xs object-cover";
  const image = <img src={picture} alt="" className={cn("max-w-none", look)} />;
  const content = <span className="flex h-full items-center px-1">{image}</span>;
  return isSticker && isNarrow ? (
    <TeardropHoverCard content={image}>{content}</TeardropHoverCard>
  ) : (
    content
  );
}
