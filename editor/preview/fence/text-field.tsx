import { useAtomValue } from "jotai";
import {
  type CSSProperties,
  type KeyboardEvent,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { fromCornerRect } from "#draft";
import { useTranslation } from "#i18n";
import { fontSizeMapper } from "../../caption-style/caption-layout.ts";
import { fontStyleFromClip, fontStyleToCss, withTextInfo } from "../../caption-style/font-style.ts";
import type { TextClip } from "../../model/track-model.ts";
import { useOpenField } from "../../shared/open-fields.ts";
import { fontFamilies } from "../../shared/page-fonts.ts";
import { useClickOutside } from "../../shared/use-click-outside.ts";
import { fontListAtom } from "../../state/caption-style.ts";
import type { PreviewBox } from "../use-preview-box.ts";
import { clipRectOnMonitor } from "./clip-geometry.ts";
import { isClipCommand } from "./fence-stage.tsx";
import { writeText } from "./fence-state.ts";
import { layoutTextClip, lineShiftOnPage } from "./text-layout.ts";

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
  const field = useRef<HTMLTextAreaElement>(null);
  const [text, setText] = useState(clip.base.compInfo.layerInfos[0].textInfo.text ?? "");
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
    field.current?.select();
    onShown();
  });
  // What was written also counts when the page goes.
  const close = useEffectEvent(() => finish(true));
  useLayoutEffect(() => {
    open();
    return () => close();
  }, []);
  useClickOutside(field, (press) => finish(true, !isClipCommand(press)));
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
  return (
    <div className="absolute inset-0 overflow-clip">
      <textarea
        ref={field}
        value={text}
        aria-label={t("Text")}
        dir="auto"
        spellCheck={false}
        style={useLookInFilm(withTextInfo(clip, { text }), preview)}
        className="absolute box-content resize-none overflow-hidden outline-2 outline-brand"
        onChange={({ target }) => setText(target.value)}
        onKeyDown={takeKey}
        // Once the keyboard is elsewhere, an Undo may change the text.
        onBlur={({ relatedTarget }) => relatedTarget && finish(true, true)}
      />
    </div>
  );
}

const alignments = ["left", "center", "right"] as const;

/** Place and look of the text on the preview. */
function useLookInFilm(clip: TextClip, preview: PreviewBox): CSSProperties {
  const style = fontStyleFromClip(clip, fontSizeMapper, useAtomValue(fontListAtom));
  const { text } = clip.base.compInfo.layerInfos[0].textInfo;
  const { lineHeight, lineDistance } = layoutTextClip(clip, preview);
  const box = fromCornerRect(clipRectOnMonitor(clip, preview));
  const shift = lineShiftOnPage(clip, lineHeight);
  return {
    ...fontStyleToCss(style),
    fontFamily: fontFamilies(style.font_path, style.thickness, text),
    fontSize: lineHeight,
    lineHeight: `${lineDistance}px`,
    textAlign: alignments[style.align_type] ?? "left",
    left: preview.x + box.centerX,
    top: preview.y + box.centerY,
    // The page may measure a little wider. An empty field has room for the cursor.
    width: Math.ceil(box.width || lineHeight) + 1,
    height: box.height,
    // The cursor is higher than a line: without room for it, the field would scroll.
    padding: lineHeight / 4,
    transform: `translate(-50%, -50%) rotate(${box.rotate}deg) translateY(${-shift}px)`,
  };
}
