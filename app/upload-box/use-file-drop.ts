import { type DragEvent, useEffect, useState } from "react";

/** For a box that takes what is dropped on it: gives it the events, and tells when to light up. */
export function useFileDrop(onDrop: (data: DataTransfer) => void) {
  const [isDraggedOver, setDraggedOver] = useState(false);

  useEffect(() => {
    // The browser would open a file that is dropped beside the box.
    const refuse = (event: globalThis.DragEvent) => {
      const { defaultPrevented: isTaken, dataTransfer } = event;
      if (isTaken || !dataTransfer?.types.includes("Files")) return;
      event.preventDefault();
      dataTransfer.dropEffect = "none";
    };
    // A drag that is given up in another window ends without an event.
    const giveUp = () => setDraggedOver(false);
    window.addEventListener("dragover", refuse);
    window.addEventListener("focus", giveUp);
    return () => {
      window.removeEventListener("dragover", refuse);
      window.removeEventListener("focus", giveUp);
    };
  }, []);

  return {
    isDraggedOver,
    dropEvents: {
      onDragOver(event: DragEvent) {
        event.preventDefault();
        setDraggedOver(true);
      },
      onDragLeave(event: DragEvent) {
        event.preventDefault();
        const { currentTarget, relatedTarget } = event;
        const isInside = relatedTarget instanceof Node && currentTarget.contains(relatedTarget);
        if (!isInside) setDraggedOver(false);
      },
      onDrop(event: DragEvent) {
        event.preventDefault();
        setDraggedOver(false);
        onDrop(event.dataTransfer);
      },
    },
  };
}
