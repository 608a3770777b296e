import { Skeleton } from "#ui";
import type { FilmClip, SpriteSheet } from "../../model/track-model.ts";
import { THUMBNAIL_HEIGHT } from "../scale/sizes.ts";
import { mediaAddress } from "./media-address.ts";
import { findSpriteFrameRange, type SpriteFrame, thumbnailWidth } from "./sprite-frames.ts";
import { useFirstPicture } from "./use-first-picture.ts";

interface FilmThumbnailsProps {
  clip: FilmClip;
  /** The drawn part, in pixels from the clip's left edge. */
  from: number;
  to: number;
  /** Pixels for each second. */
  scale: number;
}

/** Pictures of the film along its clip. */
export function FilmThumbnails({ clip, from, to, scale }: FilmThumbnailsProps) {
  const { spriteInfo = [], base } = clip;
  const [sheet] = spriteInfo;
  if (!sheet) return <FirstPicture clip={clip} />;

  const { duration, clipRange } = base.base;
  const sourceStart = clipRange.startTime * scale;
  const stretch = { duration, scale, height: THUMBNAIL_HEIGHT };
  return findSpriteFrameRange(spriteInfo, stretch, sourceStart + from, sourceStart + to).map(
    (thumbnail) => (
      <SheetPicture key={thumbnail.slot} sheet={sheet} start={sourceStart} {...thumbnail} />
    ),
  );
}

interface SheetPictureProps extends SpriteFrame {
  sheet: SpriteSheet;
  /** Where the element around it begins, in pixels from the row's first picture. */
  start: number;
}

/** One of the pictures side by side. */
export function SheetPicture({ sheet, start, slot, url, column }: SheetPictureProps) {
  const width = thumbnailWidth(sheet, THUMBNAIL_HEIGHT);
  const style = {
    left: slot * width - start,
    // Neighbours overlap a little, so that no gap shows between them.
    width: width * 1.01,
    height: THUMBNAIL_HEIGHT,
    backgroundImage: `url("${mediaAddress(url)}")`,
    backgroundPosition: `${-column * width}px 0`,
    backgroundSize: `${sheet.column * width}px ${THUMBNAIL_HEIGHT}px`,
  };
  return <div style={style} className="absolute top-0 bg-no-repeat" />;
}

/** Stands in until the service has made pictures of the film. */
function FirstPicture({ clip }: { clip: FilmClip }) {
  const { picture, hasFailed } = useFirstPicture(clip);
  if (!picture) return !hasFailed && <Skeleton className="absolute inset-0" />;
  return (
    <img
      src={picture}
      alt=""
      style={{ height: THUMBNAIL_HEIGHT }}
      className="absolute top-0 left-0 max-w-none"
    />
  );
}
