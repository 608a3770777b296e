/*
 * Loads the wizard's resources on the first visit and keeps them in a shared atom, so that a later
 * mount finds them and skips the request.
 */
import { atom, useAtom } from "jotai";
import { useEffect, useEffectEvent, useState } from "react";
import { getLongToShortResources } from "#app";
import type { LongToShortResources } from "#app/contract";

/** Stays when the wizard is left, for later visits. */
export const ltsPrepareResourceAtom = atom<LongToShortResources | null>(null);

/** What the wizard offers. */
export function useResources() {
  const [resources, setResources] = useAtom(ltsPrepareResourceAtom);
  const [isLoading, setLoading] = useState(!resources);
  const load = useEffectEvent(async () => {
    if (resources) return;
    try {
      setResources(await getLongToShortResources());
    } catch (error) {
      console.error("get long to short prepare resource error", error);
    }
    // Reached after a failure too: null resources that are no longer loading mean the request
    // failed, and the next mount tries again.
    setLoading(false);
  });
  useEffect(() => void load(), []);
  return { resources, isLoading };
}
