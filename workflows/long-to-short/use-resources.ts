import { useAtom } from "jotai";
import { useEffect, useEffectEvent, useState } from "react";
import { getLongToShortResources, ltsPrepareResourceAtom } from "#app";

/** What the wizard offers. It is asked for once, and kept for later visits. */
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
    setLoading(false);
  });
  useEffect(() => void load(), []);
  return { resources, isLoading };
}
