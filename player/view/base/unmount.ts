import type { Root } from "react-dom/client";

/** A component may be destroying the player, and React unmounts no root while it renders another. */
export function unmountSoon(root: Root | undefined): void {
  setTimeout(() => root?.unmount());
}
