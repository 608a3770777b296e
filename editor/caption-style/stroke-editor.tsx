import { useAtomValue } from "jotai";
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

const DEFAULT_STROKE_COLOR = "#000000";
const firstStroke = { color: hexToDecimal(DEFAULT_STROKE_COLOR), width: 1 };

/** The outline of the letters. */
export function StrokeEditor() {
  const { t } = useTranslation();
  const [present] = useAtomValue(captionTextAtom)?.stroke ?? [];
  // Switched off and on again, it is as before.
  const { color, width } = { ...firstStroke, ...useLastKnown(present, firstStroke) };
  const editDragged = useDraggedEdit(STYLE_DEBOUNCE_MS);
  const change = (changed: Partial<typeof firstStroke>) =>
    editDragged(
      changeCaptionTexts(({ stroke: [stroke] = [] }) => ({
        stroke: [{ color, width, ...stroke, ...changed }],
      })),
    );
  return (
    <>
      <StyleField
        label={t("Stroke")}
        extra={
          <Switch
            checked={present !== undefined}
            aria-label={t("Stroke")}
            onCheckedChange={(isOn) =>
              editDraft(changeCaptionTexts(() => ({ stroke: isOn ? [{ color, width }] : [] })))
            }
          />
        }
      />
      {present && (
        <>
          <StyleField label={t("Color")}>
            <ColorSwatches
              value={decimalToHex(color)}
              onChange={(next) => change({ color: hexToDecimal(next) })}
            />
          </StyleField>
          <StyleField label={t("Weight")}>
            <SliderWithInput
              value={Math.round(width)}
              onChange={(next) => change({ width: next })}
              min={0}
              max={20}
              unit="px"
              aria-label={t("Weight")}
            />
          </StyleField>
        </>
      )}
    </>
  );
}
