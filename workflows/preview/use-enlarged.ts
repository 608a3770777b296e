import { type RefObject, useEffect, useEffectEvent } from "react";
import { keepKeysFromPage } from "./keep-keys.ts";

interface EnlargedOptions {
  overlay: RefObject<HTMLElement | null>;
  isEnlarged: boolean;
  /** Gets the focus once the overlay is gone. */
  opener: RefObject<HTMLElement | null>;
  onClose: () => void;
}

/**
 * For an element that covers the window from where it stands in the page: while it does so, nothing
 * else can be reached, and Escape ends it.
 */
export function useEnlarged({ overlay, isEnlarged, opener, onClose }: EnlargedOptions): void {
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (!isEnlarged || !overlay.current) return;
    const restoreOthers = disableOthers(overlay.current);
    const restoreKeys = keepKeysFromPage(overlay);
    const closeByKey = ({ key }: KeyboardEvent) => key === "Escape" && close();
    document.addEventListener("keydown", closeByKey, { capture: true });
    return () => {
      document.removeEventListener("keydown", closeByKey, { capture: true });
      restoreKeys();
      restoreOthers();
      opener.current?.focus();
    };
  }, [overlay, isEnlarged, opener]);
}

/** Only the element and what is in it can be reached. */
function disableOthers(element: Element): () => void {
  const others: HTMLElement[] = [];
  let inner = element;
  while (inner.parentElement && inner !== document.body) {
    for (const other of inner.parentElement.children) {
      if (other === inner || !(other instanceof HTMLElement) || other.inert) continue;
      other.inert = true;
      others.push(other);
    }
    inner = inner.parentElement;
  }
  return () => {
    for (const other of others) other.inert = false;
  };
}
