import type { ClipId } from "../../model/clip-id.ts";
import { clipAt } from "../../model/clip-id.ts";
import { useDraggedEdit } from "../../shared/use-dragged-edit.ts";
import { ClipVolumePopover } from "./clip-volume-popover.tsx";

interface ClipVolumeProps {
  id: ClipId;
  volume: number;
  className?: string;
}

/** Changes the volume of a clip; one drag of the slider is one step of the history. */
export function ClipVolume({ id, volume, className }: ClipVolumeProps) {
  const edit = useDraggedEdit();
  const change = (next: number) =>
    edit((model) => {
      const clip = clipAt(model, id);
      if (clip && "volume" in clip.base) clip.base.volume = next;
    });
  return <ClipVolumePopover volume={volume} onChange={change} className={className} />;
}
