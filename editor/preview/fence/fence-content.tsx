import { useAtomValue } from "jotai";
import { type ReactElement, useEffect, useEffectEvent, useState } from "react";
import { Image } from "react-konva";
import type { Size } from "#draft";
import type { FilmClip } from "../../model/track-model.ts";
import { currentTimeAtom } from "../../state/playback.ts";
import { blockmere } from "../engine/blockmere.ts";
import { captureFrame } from "./capture-frame.ts";
import { type FenceRect, isText, type OverlayClip } from "./clip-geometry.ts";
import { toClipSourceTime } from "./clip-source-time.ts";
import { FenceText } from "./fence-text.tsx";
import { getOverlayVideo } from "./overlay-videos.ts";

export interface FenceContentProps {
  clip: OverlayClip;
  /** Size of the preview. */
  preview: Size;
  /** Where the copy is at the moment. */
  rect: FenceRect;
  /** The copy is drawn, so the clip itself can be hidden. */
  onContentLoaded: () => void;
}

/** A copy of the clip that is being moved. */
export function FenceContent(props: FenceContentProps): ReactElement | null {
  const { clip } = props;
  if (isText(clip)) return <FenceText {...props} clip={clip} />;
  if (clip.type === "image") return <FencePicture {...props} path={clip.path} />;
  if (clip.type === "video") return <VideoFrameLoaderV2 {...props} clip={clip} />;
  return null;
}

type PictureProps = Pick<FenceContentProps, "rect" | "onContentLoaded">;

function FencePicture({ path, ...props }: PictureProps & { path: string }) {
  const [picture, setPicture] = useState<HTMLImageElement>();
  useEffect(() => {
    if (!path) return;
    const image = document.createElement("img");
    image.crossOrigin = "anonymous";
    image.onload = () => setPicture(image);
    image.onerror = () => console.error("Failed to load frame image", path);
    image.src = blockmere.getAbsoluteUrl(path);
    return () => {
      image.onload = null;
      image.onerror = null;
    };
  }, [path]);
  return picture ? <Copy {...props} image={picture} /> : null;
}

/** The picture that the film shows at the playhead. */
function VideoFrameLoaderV2({ clip, ...props }: PictureProps & { clip: FilmClip }) {
  const { path, base } = clip;
  const { displayRange, clipRange } = base.base;
  const time = toClipSourceTime(useAtomValue(currentTimeAtom), displayRange, clipRange);
  const [picture, setPicture] = useState<OffscreenCanvas>();
  useEffect(() => {
    const capturing = new AbortController();
    const { signal } = capturing;
    captureFrame(getOverlayVideo(path), time, signal).then(setPicture, (error) => {
      if (!signal.aborted) console.error("Image decode failed:", error);
    });
    return () => capturing.abort();
  }, [path, time]);
  return picture ? <Copy {...props} image={picture} /> : null;
}

function Copy({
  image,
  rect: { rotate, ...place },
  onContentLoaded,
}: PictureProps & { image: CanvasImageSource }) {
  const tellLoaded = useEffectEvent(onContentLoaded);
  useEffect(() => tellLoaded(), []);
  return (
    <Image
      image={image}
      {...place}
      rotation={rotate}
      listening={false}
      perfectDrawEnabled={false}
    />
  );
}
