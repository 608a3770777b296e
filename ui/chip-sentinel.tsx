import { type RefObject, useEffect, useRef } from "react";

type ChipSentinelProps = {
  /** The scrolling row against which the chip is watched. */
  root: RefObject<HTMLElement | null>;
  onIntersectionChange: (fullyVisible: boolean) => void;
  onFullyVisible?: () => void;
  onPartialVisible?: () => void;
};

/** Stands inside a chip and reports whether all of the chip can be seen. */
export function ChipSentinel({
  root,
  onIntersectionChange,
  onFullyVisible,
  onPartialVisible,
}: ChipSentinelProps) {
  const marker = useRef<HTMLSpanElement>(null);
  useEffect(() => {
    if (!marker.current) return;
    const observer = new IntersectionObserver(
      (reports) => {
        if (reports.at(-1)?.intersectionRatio === 1) {
          onIntersectionChange(true);
          onFullyVisible?.();
        } else {
          onPartialVisible?.();
          onIntersectionChange(false);
        }
      },
      { root: root.current, threshold: 1 },
    );
    observer.observe(marker.current);
    return () => observer.disconnect();
  }, [root, onIntersectionChange, onFullyVisible, onPartialVisible]);
  // A pixel inside the chip, whose own edges may lie on fractions of one.
  return <span ref={marker} aria-hidden className="pointer-events-none absolute inset-px" />;
}
