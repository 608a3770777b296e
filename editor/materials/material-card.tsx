import { useEffect, useRef, useState } from "react";
import { humanizeSecondWithPadding, isVideo, releaseVideo } from "#app";
import type { VisualItem } from "#app/contract";
import { useTranslation } from "#i18n";
import { Button, QIconComponent, Skeleton } from "#ui";
import { BrollTypeConfig, type VisualType } from "./broll-types.ts";
import { keepHoveredVideo } from "./hovered-videos.ts";

interface MaterialCardProps {
  type: VisualType;
  data: VisualItem;
  /** In pixels. */
  width: number;
  height: number;
  /** Of the picture in its card. */
  scale?: number;
  onClick: (item: VisualItem) => void;
}

/** A found picture, video or emoji to add. A video plays while the pointer is over it. */
export function MaterialCard({ type, data, width, height, scale = 1, onClick }: MaterialCardProps) {
  const { t } = useTranslation();
  const [isHovered, setHovered] = useState(false);
  const isMoving = BrollTypeConfig[type].mediaType === "MATERIAL_TYPE_VIDEO";
  return (
    <div
      style={{ width, height }}
      onPointerEnter={() => setHovered(true)}
      onPointerLeave={() => setHovered(false)}
      className="group/card relative overflow-hidden rounded-md hover:bg-hover"
    >
      <Skeleton variant="image" width={width} height={height} style={{ scale }}>
        <img src={data.cover_url} alt="" loading="lazy" />
      </Skeleton>
      {isMoving && isHovered && <VideoPreview item={data} />}
      {isMoving && (
        <span className="absolute right-1 bottom-1 rounded-sm bg-black/60 px-1 text-white text-xs tabular-nums">
          {humanizeSecondWithPadding(data.duration ?? 4)}
        </span>
      )}
      <Button
        size="chevron"
        aria-label={t("Add")}
        onClick={() => onClick(data)}
        className="absolute top-1 right-1 opacity-0 focus-visible:opacity-100 group-hover/card:opacity-100"
      >
        <QIconComponent name="lumora_common_system_add1" size={14} />
      </Button>
    </div>
  );
}

function VideoPreview({ item }: { item: VisualItem }) {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const element = video.current;
    return () => {
      if (element) releaseVideo(element);
    };
  }, []);
  return (
    <video
      ref={video}
      src={item.url}
      autoPlay
      loop
      muted
      playsInline
      onLoadedData={() => {
        if (isVideo(item)) void keepHoveredVideo(item);
      }}
      className="absolute inset-0 size-full object-cover"
    />
  );
}
