import { useSyncExternalStore } from "react";

/** The width in pixels up to which the page keeps its size. */
const DESIGN_WIDTH = 1920;

/** On wider windows the page grows with them. */
export const useDisplayScale = () =>
  useSyncExternalStore(watchWindow, () => Math.max(1, window.innerWidth / DESIGN_WIDTH));

function watchWindow(onChange: () => void) {
  window.addEventListener("resize", onChange);
  return () => window.removeEventListener("resize", onChange);
}
