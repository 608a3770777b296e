import { type RefObject, useLayoutEffect, useState } from "react";

interface Size {
  /** In pixels. */
  width: number;
  height: number;
}

/** Inner size of the element; nothing until it is measured. */
export function useSize(element: RefObject<Element | null>): Size | undefined {
  const [size, setSize] = useState<Size>();
  useLayoutEffect(() => {
    if (!element.current) return;
    const observer = new ResizeObserver(([{ contentRect }]) =>
      setSize({ width: contentRect.width, height: contentRect.height }),
    );
    observer.observe(element.current);
    return () => observer.disconnect();
  }, [element]);
  return size;
}
