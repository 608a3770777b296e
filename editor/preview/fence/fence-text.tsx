import { useAtomValue } from "jotai";
import Konva from "konva";
import { useEffect, useEffectEvent } from "react";
import { Text } from "react-konva";
import { fromCornerRect, type Size } from "#draft";
import { fontSizeMapper } from "../../caption-style/caption-layout.ts";
import { fontStyleFromClip } from "../../caption-style/font-style.ts";
import type { TextClip } from "../../model/track-model.ts";
import { fontListAtom } from "../../state/caption-style.ts";
import type { FenceRect } from "./clip-geometry.ts";
import { fontStyleToTextAttrs } from "./font-style-attributes.ts";
import { layoutTextClip } from "./text-layout.ts";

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
  const style = fontStyleFromClip(clip, fontSizeMapper, fonts);
  const { x, y, offsetX, offsetY } = placeLines({ width, height }, rect);
  return (
    <Text
      text={text}
      x={x}
      y={y}
      offsetX={offsetX}
      offsetY={offsetY}
      rotation={rect.rotate}
      fontSize={lineHeight}
      lineJoin="round"
      fillAfterStrokeEnabled
      {...fontStyleToTextAttrs(style, text)}
      // The lines are broken already.
      wrap="none"
      width={width}
    />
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
