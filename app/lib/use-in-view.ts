import { type RefObject, useEffect, useState } from "react";

/** Whether the element is in view, by the options of an intersection observer. */
export function useInView(
  element: RefObject<Element | null>,
  { root, rootMargin, threshold }: IntersectionObserverInit = {},
): boolean {
  const [isInView, setInView] = useState(false);
  useEffect(() => {
    if (!element.current) return;
    const observer = new IntersectionObserver(
      (entries) => {
        const entry = entries.at(-1);
        if (entry) setInView(entry.isIntersecting);
      },
      { root, rootMargin, threshold },
    );
    observer.observe(element.current);
    return () => observer.disconnect();
  }, [element, root, rootMargin, threshold]);
  return isInView;
}
