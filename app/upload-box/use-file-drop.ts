import { type DragEvent, useEffect, useState } from "react";

/** For a box that takes what is dropped on it: gives it the events, and tells when to light up. */
export function useFileDrop(onDrop: (data: DataTransfer) => void) {
  const [isDraggedOver, setDraggedOver] = useState(false);

  useEffect(() => {
    // A file that is dropped beside the box would replace the whole page.
    const keepPage = (event: globalThis.DragEvent) => {
      if (event.dataTransfer?.types.includes("Files")) event.preventDefault();
    };
    // A drag that is given up in another window ends without an event.
    const giveUp = () => setDraggedOver(false);
    window.addEventListener("dragover", keepPage);
    window.addEventListener("drop", keepPage);
    window.addEventListener("focus", giveUp);
    return () => {
      window.removeEventListener("dragover", keepPage);
      window.removeEventListener("drop", keepPage);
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
