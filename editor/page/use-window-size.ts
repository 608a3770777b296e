import { useSyncExternalStore } from "react";

function subscribe(listener: () => void) {
  window.addEventListener("resize", listener);
  return () => window.removeEventListener("resize", listener);
}

export const useWindowWidth = () => useSyncExternalStore(subscribe, () => window.innerWidth);
export const useWindowHeight = () => useSyncExternalStore(subscribe, () => window.innerHeight);
