import { useState } from "react";
import { BLACK_BG } from "#ui";
import { PictureOnMosaic } from "../../preview/picture-on-mosaic.tsx";
import { useFilmCover } from "../../preview/use-film-cover.ts";

interface AssetCoverProps {
  coverUrl?: string;
  /** Gives a picture where there is no usable cover. */
  videoUrl?: string;
  title: string;
}

/** The picture of a single result. */
export function AssetCover({ coverUrl, videoUrl, title }: AssetCoverProps) {
  const [failedUrl, setFailedUrl] = useState<string>();
  const cover = useFilmCover(videoUrl, coverUrl === failedUrl ? undefined : coverUrl);
  return (
    <PictureOnMosaic
      id="image-cover"
      src={cover ?? BLACK_BG}
      alt={title}
      className="size-full object-cover transition-transform duration-300 group-hover/card:scale-105 motion-reduce:transition-none"
      onError={() => setFailedUrl(coverUrl)}
    />
  );
}
