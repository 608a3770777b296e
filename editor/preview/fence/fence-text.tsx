import { useAtomValue } from "jotai";
import Konva from "konva";
import { useEffect, useEffectEvent } from "react";
import { Text } from "react-konva";
import { fromCornerRect, type Size } from "#draft";
import type { TextClip } from "../../model/track-model.ts";
import { fontListAtom } from "../../state/caption-style.ts";
import type { FenceRect } from "./clip-geometry.ts";
import { fontStyleToTextAttrs } from "./font-style-attributes.ts";
import { layoutTextClip, styleOnPage } from "./text-layout.ts";

// Letters stand in the middle of their line, as the engine draws them.
Konva.legacyTextRendering = true;

interface FenceTextProps {
  clip: TextClip;
  preview: Size;
  rect: FenceRect;
  onContentLoaded: () => void;
}

/** A text as the preview draws it, in a box that may be larger or smaller than its own. */
export function FenceText({ clip, preview, rect, onContentLoaded }: FenceTextProps) {
  const fonts = useAtomValue(fontListAtom);
  const tellLoaded = useEffectEvent(onContentLoaded);
  useEffect(() => tellLoaded(), []);

  // In a larger size it may need more lines.
  const before = layoutTextClip(clip, preview);
  const lineHeight = (before.lineHeight * rect.height) / before.height;
  const { lines, width, height } = layoutTextClip(clip, preview, lineHeight);
  const text = lines.join("\n");
  const look = fontStyleToTextAttrs(styleOnPage(clip, preview, fonts), text);
  const attributes = {
    text,
    ...placeLines({ width, height }, rect),
    rotation: rect.rotate,
    fontSize: lineHeight,
    lineJoin: "round" as const,
    ...look,
    // The lines are broken already. What is a little wider than measured would be cut off.
    wrap: "none",
    width: undefined,
  };
  return (
    <>
      {/* As in the film, an outline glows in place of the letters. */}
      {look.stroke && <Text {...attributes} fillEnabled={false} />}
      <Text {...attributes} strokeEnabled={false} shadowEnabled={!look.stroke} />
    </>
  );
}

/** The engine draws a text in whole pixels of the screen, and an upright one on them. */
function placeLines(size: Size, rect: FenceRect) {
  const density = devicePixelRatio;
  const { centerX, centerY } = fromCornerRect(rect);
  const offsetX = Math.ceil(size.width * density) / density / 2;
  const offsetY = Math.ceil(size.height * density) / density / 2;
  const toPixel = (center: number, offset: number) =>
    rect.rotate === 0 ? Math.round((center - offset) * density) / density + offset : center;
  return { x: toPixel(centerX, offsetX), y: toPixel(centerY, offsetY), offsetX, offsetY };
}
