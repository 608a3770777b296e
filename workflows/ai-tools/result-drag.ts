import type { DragEvent } from "react";

const RADIUS = 8;

/** Lets a shown picture be dragged into an upload box, small enough to see where it goes. */
export function startPictureDrag({ dataTransfer, currentTarget }: DragEvent<HTMLImageElement>) {
  dataTransfer.setData("text/plain", currentTarget.src);
  const small = drawSmall(currentTarget);
  const shown = small ?? currentTarget;
  const { width, height } = shown.getBoundingClientRect();
  dataTransfer.setDragImage(shown, width / 2, height / 2);
  currentTarget.addEventListener("dragend", () => small?.remove(), { once: true });
}

/** A copy of half the size. The browser takes only what is part of the page. */
function drawSmall(picture: HTMLImageElement): HTMLCanvasElement | undefined {
  const canvas = document.createElement("canvas");
  canvas.width = picture.clientWidth / 2;
  canvas.height = picture.clientHeight / 2;
  const context = canvas.getContext("2d");
  if (!context) return undefined;
  context.roundRect(0, 0, canvas.width, canvas.height, RADIUS);
  context.clip();
  context.drawImage(picture, 0, 0, canvas.width, canvas.height);
  canvas.style.cssText = "position: fixed; left: -9999px; top: 0";
  document.body.append(canvas);
  return canvas;
}
