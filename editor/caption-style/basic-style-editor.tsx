import { useAtomValue } from "jotai";
import type { TextInfoModel } from "#draft";
import { useTranslation } from "#i18n";
import { QIconComponent, Toggle } from "#ui";
import { DefaultSubtitleSetting } from "../model/default-subtitle-setting.ts";
import { ColorSwatches } from "../shared/color-swatches.tsx";
import { decimalToHex, hexToDecimal } from "../shared/colours.ts";
import { SliderWithInput } from "../shared/slider-with-input.tsx";
import { useDraggedEdit } from "../shared/use-dragged-edit.ts";
import { editDraft } from "../state/history.ts";
import { changeCaptionTexts, STYLE_DEBOUNCE_MS } from "./caption-edits.ts";
import { FontSelect } from "./font-select.tsx";
import { captionTextAtom } from "./present-style.ts";
import { StyleField } from "./style-field.tsx";

interface BasicStyleEditorProps {
  fontSize: number;
  onFontSizeChange: (size: number) => void;
}

/** Font, colour and size. */
export function BasicStyleEditor({ fontSize, onFontSizeChange }: BasicStyleEditorProps) {
  const { t } = useTranslation();
  const {
    thickness = false,
    italic = false,
    fontId = DefaultSubtitleSetting.fontId,
    textColor,
    textColorAlpha = 0,
  } = useAtomValue(captionTextAtom) ?? {};
  const editDragged = useDraggedEdit(STYLE_DEBOUNCE_MS);
  const change = (changed: TextInfoModel, edit = editDraft) =>
    edit(changeCaptionTexts(() => changed));
  return (
    <>
      <StyleField label={t("Font")}>
        <FontSelect fontId={fontId} onChange={(next) => change({ fontId: next })} />
      </StyleField>
      <StyleField label={t("Format")}>
        <div className="flex gap-2">
          <Toggle
            pressed={thickness}
            aria-label={t("Bold")}
            onPressedChange={(pressed) => change({ thickness: pressed })}
          >
            <QIconComponent name="lumora_common_system_bold" size={16} />
          </Toggle>
          <Toggle
            pressed={italic}
            aria-label={t("Italic")}
            onPressedChange={(pressed) => change({ italic: pressed })}
          >
            <QIconComponent name="lumora_common_system_italic" size={16} />
          </Toggle>
        </div>
      </StyleField>
      <StyleField label={t("Font Color")}>
        <ColorSwatches
          value={decimalToHex(textColor) || DefaultSubtitleSetting.fontColor}
          onChange={(color) => change({ textColor: hexToDecimal(color) }, editDragged)}
        />
      </StyleField>
      <StyleField label={t("Font Size")}>
        <SliderWithInput
          value={fontSize}
          onChange={onFontSizeChange}
          min={1}
          max={100}
          aria-label={t("Font Size")}
        />
      </StyleField>
      <StyleField label={t("Transparency")}>
        <SliderWithInput
          value={100 - textColorAlpha}
          onChange={(next) => change({ textColorAlpha: 100 - next }, editDragged)}
          min={0}
          max={100}
          aria-label={t("Transparency")}
        />
      </StyleField>
    </>
  );
}
