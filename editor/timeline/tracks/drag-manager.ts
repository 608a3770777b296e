import { type PointerEvent as Press, type RefObject, useCallback, useState } from "react";
import { store } from "#app/store";
import { landClip } from "../../edits/clip-edits.ts";
import { type ClipId, clipAt } from "../../model/clip-id.ts";
import type { TrackClip } from "../../model/track-model.ts";
import { useFollowPointer } from "../../shared/use-follow-pointer.ts";
import { draftAtom, selectedClipsAtom } from "../../state/model.ts";
import { currentTimeAtom } from "../../state/playback.ts";
import { unitLengthAtom } from "../../state/timeline.ts";
import {
  findLanding,
  guidesFor,
  isBehindFilm,
  type Landing,
  type ListView,
  snap,
} from "./landing.ts";
import type { Row, RowKind } from "./rows.ts";

/** What a drag has to know of the timeline; it may be scrolled meanwhile. */
export interface DragContext {
  rows: readonly Row[];
  contentLeft: number;
  contentWidth: number;
  list: () => ListView;
}

/** A clip that is being dragged. */
export interface DraggedClip {
  clip: TrackClip;
  id: ClipId;
  kind: RowKind;
  /** Where it would lie, in seconds. */
  startTime: number;
  /** Of the clip's row as it follows the pointer, in pixels from the top of the list. */
  top: number;
  /** The time at which it lines up with something. */
  guide?: number;
  /** Missing where it can't be dropped. */
  landing?: Landing;
}

interface TimelineDragManager {
  dragged: DraggedClip | undefined;
  pressClip: (press: Press, id: ClipId, kind: RowKind) => void;
}

/** In pixels. */
const DRAG_THRESHOLD = 4;
const SNAP_REACH = 8;

/**
 * Selects a clip that is pressed, or moves it where it is dropped. The clips of the film stay: their
 * places come from the transcript.
 */
export function useTimelineDragManager(context: RefObject<DragContext>): TimelineDragManager {
  const [dragged, setDragged] = useState<DraggedClip>();
  const followPointer = useFollowPointer();

  const pressClip = useCallback(
    (press: Press, id: ClipId, kind: RowKind) => {
      const model = store.get(draftAtom);
      const clip = clipAt(model, id);
      const row = context.current.rows.find(
        (candidate) => candidate.kind === kind && candidate.trackIndex === id.trackIndex,
      );
      if (!clip || !row) return;
      const scale = store.get(unitLengthAtom);
      const guides = [store.get(currentTimeAtom), ...guidesFor(model, clip)];
      const pointOf = ({ clientX, clientY }: Press | PointerEvent) => {
        const { contentLeft, list } = context.current;
        return { x: clientX + contentLeft, y: clientY + list().scrollTop };
      };
      const start = pointOf(press);
      let latest: DraggedClip | undefined;

      followPointer({
        onMove: (pointer) => {
          if (kind === "main") return;
          const x = pointOf(pointer).x - start.x;
          const y = pointOf(pointer).y - start.y;
          if (!latest && Math.hypot(x, y) < DRAG_THRESHOLD) return;
          const { displayRange } = clip.base.base;
          const by = Math.max(x / scale, -displayRange.startTime);
          const range = {
            startTime: displayRange.startTime + by,
            endTime: displayRange.endTime + by,
          };
          const snapped = snap(range, guides, SNAP_REACH / scale);
          const top = row.top + y;
          const middle = top + row.height / 2;
          const { rows, list } = context.current;
          const landing = isBehindFilm(rows, middle, list())
            ? undefined
            : findLanding(rows, { clip, kind }, snapped.startTime, middle);
          latest = { clip, id, kind, top, landing, ...snapped };
          setDragged(latest);
        },
        onRelease: () => {
          setDragged(undefined);
          if (!latest) store.set(selectedClipsAtom, [id]);
          // An Undo may have changed the clip under the pointer.
          else if (latest.landing && clipAt(store.get(draftAtom), id) === clip)
            landClip(id, clip, latest.landing);
        },
        onGiveUp: () => setDragged(undefined),
      });
    },
    [context, followPointer],
  );
  return { dragged, pressClip };
}
