import { useEffect, useEffectEvent } from "react";

/** What became of an entry of the library. */
export type AssetChange = { taskId: string } & ({ isDeleted: true } | { name: string });

const CHANNEL = "lumora-asset-changes";

/** Told once the service has made the change. Every list hears it, in this window and in the others. */
export function tellAssetLists(change: AssetChange): void {
  const channel = new BroadcastChannel(CHANNEL);
  channel.postMessage(change);
  channel.close();
}

export function useAssetChanges(onChange: (change: AssetChange) => void): void {
  const hear = useEffectEvent(onChange);
  useEffect(() => {
    const channel = new BroadcastChannel(CHANNEL);
    channel.addEventListener("message", ({ data }) => hear(data));
    return () => channel.close();
  }, []);
}
