import { BLACK_BG, cn } from "#ui";
import { useFilmCover } from "../../preview/use-film-cover.ts";
import type { FolderInfo } from "../items/asset-item.ts";

interface FolderCoverProps {
  /** The first results, of which two are shown. */
  folderInfos: readonly FolderInfo[];
  title: string;
}

/** The first results of a folder, one behind the other. Pointed at, the folder opens a little. */
export function FolderCover({ folderInfos: [front, back], title }: FolderCoverProps) {
  return (
    <div className="relative size-full perspective-distant">
      {(back?.coverUrl || back?.videoUrl) && (
        <Picture {...back} alt="" className="top-1 group-hover/card:scale-x-80" />
      )}
      {front && (
        <Picture
          {...front}
          alt={title}
          className="top-3 origin-bottom group-hover/card:translate-y-7.5 group-hover/card:rotate-x-20"
        />
      )}
    </div>
  );
}

interface PictureProps extends FolderInfo {
  alt: string;
  className: string;
}

function Picture({ coverUrl, videoUrl, alt, className }: PictureProps) {
  return (
    <img
      src={useFilmCover(videoUrl, coverUrl) ?? BLACK_BG}
      alt={alt}
      loading="lazy"
      decoding="async"
      draggable={false}
      className={cn(
        "absolute size-full rounded-t-lg object-cover transition-transform duration-300 motion-reduce:transition-none",
        className,
      )}
    />
  );
}
