import { useAtomValue } from "jotai";
import Konva from "konva";
import { useEffect, useEffectEvent } from "react";
import { Text } from "react-konva";
import { fromCornerRect, type Size } from "#draft";
import { fontStyleFromClip } from "../../caption-style/font-style.ts";
import type { TextClip } from "../../model/track-model.ts";
import { createLinearMapper } from "../../shared/linear-mapper.ts";
import { fontListAtom } from "../../state/caption-style.ts";
import type { FenceRect } from "../clip-geometry.ts";
import { layoutTextClip } from "../text-layout.ts";
import { fontStyleToTextAttrs } from "./font-style-attributes.ts";

// Letters stand in the middle of their line, as the engine draws them.
Konva.legacyTextRendering = true;

const sizeMapper = createLinearMapper([1, 100], [1, 20]);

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
  const lineHeight = rect.height / layoutTextClip(clip, preview).lines.length;
  const { lines, width, height } = layoutTextClip(clip, preview, lineHeight);
  const center = fromCornerRect(rect);
  return (
    <Text
      text={lines.join("\n")}
      x={center.centerX}
      y={center.centerY}
      offsetX={width / 2}
      offsetY={height / 2}
      rotation={rect.rotate}
      fontSize={lineHeight}
      wrap="none"
      lineJoin="round"
      fillAfterStrokeEnabled
      {...fontStyleToTextAttrs(fontStyleFromClip(clip, sizeMapper, fonts))}
    />
  );
}
