import { type ComponentProps, useState } from "react";
import { mosaicImage } from "./mosaic-image.ts";

/** A picture that may be transparent. The squares behind it show only once it is there. */
export function PictureOnMosaic({ src, alt, style, ...rest }: ComponentProps<"img">) {
  const [loaded, setLoaded] = useState<string>();
  const mosaic = loaded === src && { backgroundImage: `url("${mosaicImage}")` };
  return (
    <img
      loading="lazy"
      decoding="async"
      draggable={false}
      {...rest}
      src={src}
      alt={alt}
      style={{ ...style, ...mosaic }}
      onLoad={() => setLoaded(src)}
    />
  );
}
