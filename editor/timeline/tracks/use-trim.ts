import { type PointerEvent as Press, type RefObject, useCallback, useState } from "react";
import { store } from "#app/store";
import { onClipChange } from "../../edits/clip-edits.ts";
import { type ClipId, clipAt } from "../../model/clip-id.ts";
import { type TrackClip, tracksOf } from "../../model/track-model.ts";
import { useFollowPointer } from "../../shared/use-follow-pointer.ts";
import { draftAtom } from "../../state/model.ts";
import { unitLengthAtom } from "../../state/timeline.ts";
import { type ClipEdge, trimClip } from "../clips/trim.ts";
import type { DragContext } from "./drag-manager.ts";

/** A clip as its dragged edge would leave it. */
interface TrimmedClip {
  id: ClipId;
  clip: TrackClip;
}

/** Moves an edge of a clip with the pointer. */
export function useTrim(context: RefObject<DragContext>) {
  const [trimmed, setTrimmed] = useState<TrimmedClip>();
  const followPointer = useFollowPointer();

  const pressEdge = useCallback(
    (press: Press, id: ClipId, edge: ClipEdge) => {
      const model = store.get(draftAtom);
      const clip = clipAt(model, id);
      if (!clip) return;
      const scale = store.get(unitLengthAtom);
      const track = tracksOf(model, id.trackType)[id.trackIndex];
      const { contentLeft, contentWidth } = context.current;
      const placeOf = (index: number) => track[index]?.base.base.displayRange;
      const room = {
        startTime: placeOf(id.clipIndex - 1)?.endTime ?? 0,
        endTime: placeOf(id.clipIndex + 1)?.startTime ?? contentWidth / scale,
      };
      let latest = clip;
      followPointer({
        onMove: ({ clientX }) => {
          const scrolled = context.current.contentLeft - contentLeft;
          latest = trimClip(clip, edge, (clientX - press.clientX + scrolled) / scale, room);
          setTrimmed({ id, clip: latest });
        },
        onRelease: () => {
          setTrimmed(undefined);
          if (latest !== clip && clipAt(store.get(draftAtom), id) === clip)
            onClipChange(id, latest);
        },
        onGiveUp: () => setTrimmed(undefined),
      });
    },
    [context, followPointer],
  );
  return { trimmed, pressEdge };
}
