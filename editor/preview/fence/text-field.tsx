import { useAtomValue } from "jotai";
import {
  Fragment,
  type KeyboardEvent,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { fromCornerRect } from "#draft";
import { useTranslation } from "#i18n";
import { fontStyleToCss, withTextInfo } from "../../caption-style/font-style.ts";
import type { TextClip } from "../../model/track-model.ts";
import { useOpenField } from "../../shared/open-fields.ts";
import { fontFamilies } from "../../shared/page-fonts.ts";
import { useClickOutside } from "../../shared/use-click-outside.ts";
import { fontListAtom } from "../../state/caption-style.ts";
import type { PreviewBox } from "../use-preview-box.ts";
import { clipRectOnMonitor } from "./clip-geometry.ts";
import { isClipCommand } from "./fence-stage.tsx";
import { writeText } from "./fence-state.ts";
import { layoutTextClip, linesOnPage, styleOnPage } from "./text-layout.ts";

interface TextFieldProps {
  clip: TextClip;
  preview: PreviewBox;
  /** The clip itself can be hidden. */
  onShown: () => void;
  /** @param isLeft by a press on something else */
  onFinished: (isLeft: boolean) => void;
}

/** A text of the film, written where it lies and as it looks. */
export function TextField({ clip, preview, onShown, onFinished }: TextFieldProps) {
  const { t } = useTranslation();
  const box = useRef<HTMLDivElement>(null);
  const field = useRef<HTMLDivElement>(null);
  const [textBefore] = useState(clip.base.compInfo.layerInfos[0].textInfo.text ?? "");
  const [text, setText] = useState(textBefore);
  const isDone = useRef(false);
  const keep = () => writeText(clip.base.base.id, text);
  const finish = (isKept: boolean, isLeft = false) => {
    if (isDone.current) return;
    isDone.current = true;
    if (isKept) keep();
    onFinished(isLeft);
  };

  const open = useEffectEvent(() => {
    field.current?.focus();
    if (field.current) getSelection()?.selectAllChildren(field.current);
    onShown();
  });
  // What was written also counts when the page goes.
  const close = useEffectEvent(() => finish(true));
  useLayoutEffect(() => {
    open();
    return () => close();
  }, []);
  useClickOutside(box, (press) => finish(true, !isClipCommand(press)));
  useOpenField(() => finish(true), keep);

  const takeKey = (press: KeyboardEvent) => {
    press.stopPropagation();
    // Of a word that is still being composed, as in Chinese, these keys belong to the input method.
    if (press.nativeEvent.isComposing) return;
    if (press.key === "Escape") finish(false);
    if (press.key !== "Enter" || press.shiftKey) return;
    press.preventDefault();
    finish(true);
  };
  const { place, look, sides, lineShift } = useLookInFilm(withTextInfo(clip, { text }), preview);
  return (
    <div className="absolute inset-0 overflow-clip">
      <div ref={box} style={place} className="absolute outline-2 outline-brand outline-offset-8">
        {/* They leave each line the room that it has in the film, so that the text breaks in the same places. */}
        {sides.map(([left, right], index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: lines have nothing else
          <Fragment key={index}>
            <div style={left} className="float-left clear-left" />
            <div style={right} className="float-right clear-right" />
          </Fragment>
        ))}
        {/* biome-ignore lint/a11y/useSemanticElements: the lines of a text field all have the same room */}
        <div
          ref={field}
          role="textbox"
          tabIndex={0}
          aria-label={t("Text")}
          dir="auto"
          contentEditable="plaintext-only"
          suppressContentEditableWarning
          spellCheck={false}
          style={{ ...look, top: -lineShift }}
          className="relative whitespace-pre-wrap outline-none wrap-anywhere"
          onInput={({ currentTarget }) => setText(writtenIn(currentTarget))}
          onKeyDown={takeKey}
          // Once the keyboard is elsewhere, an Undo may change the text.
          onBlur={({ relatedTarget }) => relatedTarget && finish(true, true)}
        >
          {textBefore}
        </div>
      </div>
    </div>
  );
}

function writtenIn(field: HTMLElement): string {
  // biome-ignore lint/performance/useDomNodeTextContent: it misses some of the breaks
  const { innerText } = field;
  // An empty last line ends with a break of the browser's own.
  return innerText.replace(/\n$/, "");
}

/** Pixels on either side of a line: the page may measure a little wider. */
const SPARE = 1;

/** By `align_type`, with the part of the free room that lies left of a line. */
const alignments = [
  { textAlign: "left", before: 0 },
  { textAlign: "center", before: 0.5 },
  { textAlign: "right", before: 1 },
] as const;

/** Where the text lies on the preview, what it looks like, and the room on either side of its lines. */
function useLookInFilm(clip: TextClip, preview: PreviewBox) {
  const [{ textInfo }] = clip.base.compInfo.layerInfos;
  const style = styleOnPage(clip, preview, useAtomValue(fontListAtom));
  const { textAlign, before } = alignments[style.align_type] ?? alignments[0];
  const layout = layoutTextClip(clip, preview);
  const { widths, tooLow } = linesOnPage(clip, preview, layout);
  const { centerX, centerY, rotate } = fromCornerRect(clipRectOnMonitor(clip, preview));
  // An empty field has room for the cursor.
  const width = Math.ceil(layout.width || layout.lineHeight);
  const height = Math.ceil(layout.height);
  return {
    place: {
      // On whole pixels, as the engine draws it.
      left: Math.round(preview.x + centerX - width / 2),
      top: Math.round(preview.y + centerY - height / 2),
      width,
      height,
      rotate: `${rotate}deg`,
    },
    look: {
      ...fontStyleToCss(style),
      fontFamily: fontFamilies(style.font_path, style.thickness, textInfo.text),
      fontSize: layout.lineHeight,
      lineHeight: `${layout.lineDistance}px`,
      textAlign,
      marginInline: -SPARE,
    },
    sides: widths.map((lineWidth) => {
      const free = lineWidth > 0 ? width - lineWidth : 0;
      // Sums of heights may be off by less than a pixel, and must not reach into the next line.
      const side = { height: layout.lineDistance, shapeOutside: "inset(1px 0)" };
      return [
        { ...side, width: Math.max(0, free * before - SPARE) },
        { ...side, width: Math.max(0, free * (1 - before) - SPARE) },
      ];
    }),
    lineShift: tooLow,
  };
}
