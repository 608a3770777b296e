import { useAtom, useAtomValue } from "jotai";
import { useLayoutEffect, useRef } from "react";
import { type ClipId, clipAt, findClip } from "../model/clip-id.ts";
import { draftAtom, selectedClipsAtom } from "../state/model.ts";

/**
 * An edit or an Undo may give the selected clip another address, and its old one to another clip. The
 * selection stays with its clip, and ends with it.
 */
export function useKeptSelection(): void {
  const model = useAtomValue(draftAtom);
  const [selected, select] = useAtom(selectedClipsAtom);
  const known = useRef<{ selected: ClipId[]; assetId?: number }>(undefined);
  useLayoutEffect(() => {
    const [id] = selected;
    const present = id && clipAt(model, id)?.base.base.id;
    if (known.current?.selected !== selected) {
      known.current = { selected, assetId: present };
      return;
    }
    const { assetId } = known.current;
    if (assetId === undefined || assetId === present) return;
    const moved = findClip(model, id.trackType, assetId);
    select(moved ? [moved] : []);
  }, [model, selected, select]);
}
