import { useAtomValue } from "jotai";
import type { TextInfoModel } from "#draft";
import { useTranslation } from "#i18n";
import { Switch } from "#ui";
import { ColorSwatches } from "../shared/color-swatches.tsx";
import { decimalToHex, hexToDecimal } from "../shared/colours.ts";
import { SliderWithInput } from "../shared/slider-with-input.tsx";
import { useDraggedEdit } from "../shared/use-dragged-edit.ts";
import { editDraft } from "../state/history.ts";
import { changeCaptionTexts, STYLE_DEBOUNCE_MS } from "./caption-edits.ts";
import { captionTextAtom } from "./present-style.ts";
import { StyleField } from "./style-field.tsx";
import { useLastKnown } from "./use-last-known.ts";

const firstGlow: TextInfoModel = { shadowColor: 0xffffff, shadowIntensity: 50, shadowAlpha: 100 };
const noGlow: TextInfoModel = { shadowColor: undefined, shadowIntensity: 0, shadowAlpha: 0 };

/** The glow around the letters. */
export function GlowEditor() {
  const { t } = useTranslation();
  const text = useAtomValue(captionTextAtom);
  // Black doesn't glow.
  const isOn = Boolean(text?.shadowColor);
  // Switched off and on again, it is as before.
  const {
    shadowColor,
    shadowIntensity = 50,
    shadowAlpha = 100,
  } = useLastKnown(isOn ? text : undefined, firstGlow);
  const editDragged = useDraggedEdit(STYLE_DEBOUNCE_MS);
  const change = (changed: TextInfoModel, edit = editDragged) =>
    edit(changeCaptionTexts(() => changed));
  return (
    <>
      <StyleField
        label={t("Glow")}
        extra={
          <Switch
            checked={isOn}
            aria-label={t("Glow")}
            onCheckedChange={(checked) =>
              change(checked ? { shadowColor, shadowIntensity, shadowAlpha } : noGlow, editDraft)
            }
          />
        }
      />
      {isOn && (
        <>
          <StyleField label={t("Color")}>
            <ColorSwatches
              value={decimalToHex(shadowColor)}
              onChange={(next) => change({ shadowColor: hexToDecimal(next) })}
            />
          </StyleField>
          <StyleField label={t("Intensity")}>
            <SliderWithInput
              value={shadowIntensity}
              onChange={(next) => change({ shadowIntensity: next, shadowAlpha: next })}
              min={0}
              max={100}
              aria-label={t("Intensity")}
            />
          </StyleField>
        </>
      )}
    </>
  );
}
