import { useEffect } from "react";
import { store } from "#app/store";
import { clipAt, findClip } from "../model/clip-id.ts";
import { draftAtom, selectedClipsAtom } from "../state/model.ts";

/**
 * An edit or an Undo may give the selected clip another address, and its old one to another clip. The
 * selection stays with its clip, and ends with it.
 */
export function useKeptSelection(): void {
  useEffect(() => {
    let selectedId = idOfSelected();
    const unsubscribe = [
      store.sub(selectedClipsAtom, () => {
        selectedId = idOfSelected();
      }),
      store.sub(draftAtom, () => {
        const [address] = store.get(selectedClipsAtom);
        if (!address || selectedId === undefined || selectedId === idOfSelected()) return;
        const moved = findClip(store.get(draftAtom), address.trackType, selectedId);
        store.set(selectedClipsAtom, moved ? [moved] : []);
      }),
    ];
    return () => {
      for (const end of unsubscribe) end();
    };
  }, []);
}

/** The asset id, which a clip keeps wherever it goes. */
function idOfSelected(): number | undefined {
  const [address] = store.get(selectedClipsAtom);
  return address && clipAt(store.get(draftAtom), address)?.base.base.id;
}
