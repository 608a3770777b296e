import { useEffect, useEffectEvent, useImperativeHandle, useState } from "react";
import { reporter } from "#app";
import type { TryOnSample } from "#app/contract";
import { type SourceText, useTranslation } from "#i18n";
import { Button, QIconComponent, Textarea } from "#ui";
import type { ToolFormProps } from "../tool-task.ts";
import { AspectRatioSelect } from "./aspect-ratio-select.tsx";
import type { PaintedMask } from "./drawing-surface.tsx";
import { ModelPictureBox } from "./model-picture-box.tsx";
import { ToggleSwitch, ToggleSwitchItem } from "./toggle-switch.tsx";
import { ToolPictureBox } from "./tool-picture-box.tsx";
import {
  emptyTryOn,
  needsMask,
  type TryOnType,
  type TryOnValues,
  tryOnRequest,
  tryOnSchema,
} from "./try-on-values.ts";
import { useToolSubmit } from "./use-tool-submit.ts";

const toolTypes: readonly { value: TryOnType; label: SourceText }[] = [
  { value: "jewelry", label: "Jewelry" },
  { value: "clothes", label: "Clothes" },
  { value: "bags", label: "Bags" },
];

interface VirtualTryOnFormProps extends ToolFormProps<TryOnSample> {
  onToolTypeChange: (index: number) => void;
}

/** Puts a product on a model, who is described in words or shown in a picture. */
export function VirtualTryOnForm({
  defaultData,
  onFormValidChange,
  onToolTypeChange,
  ref,
}: VirtualTryOnFormProps) {
  const { t } = useTranslation();
  const [sessionId] = useState(() => crypto.randomUUID());
  const [values, setValues] = useState(emptyTryOn);
  const [takesPicture, setTakesPicture] = useState(false);
  /** What was painted on the model's picture; a sample brings its mask without it. */
  const [painting, setPainting] = useState<PaintedMask>();
  /** Counts the refusals, so that each one draws the eye anew. */
  const [refusals, setRefusals] = useState(0);
  const { isSubmitted, send } = useToolSubmit("virtual-try-on");
  const { toolType, productImage, model, aspectRatio, maskImage } = values;

  /** The mask and its strokes belong to one picture and one purpose: they go with either. */
  const change = (next: Partial<TryOnValues>) => {
    setPainting(undefined);
    setValues((last) => ({ ...last, maskImage: null, ...next }));
  };

  const fill = useEffectEvent((sample: TryOnSample) => {
    const { model_image: key, model_url: url, model_prompt } = sample;
    const prompt = model_prompt ? t.global.getText(model_prompt) : "";
    setTakesPicture(key !== undefined);
    change({
      toolType: toolTypes.find(({ value }) => value === sample.type)?.value ?? "jewelry",
      productImage: { key: sample.product_image, url: sample.product_url },
      model: key ? { key, url } : prompt,
      maskImage: (key && sample.mask_image) || null,
      aspectRatio: sample.product_ratio ?? "1:1",
    });
  });
  useEffect(() => {
    if (defaultData) fill(defaultData);
  }, [defaultData]);

  const modelPicture = typeof model === "string" ? null : model;
  const isModelOnItsWay = modelPicture?.key === "";
  const isValid = Boolean(productImage?.key) && !isModelOnItsWay;
  useEffect(() => onFormValidChange(isValid), [onFormValidChange, isValid]);

  useImperativeHandle(ref, () => ({
    isNeedConfirm: Boolean(productImage?.key) && !isSubmitted,
    async submit() {
      const { error } = tryOnSchema.safeParse(values);
      if (error) {
        console.error("Form validation failed:", error);
        setRefusals((last) => last + 1);
        throw error;
      }
      reporter.onVirtualTryOnSubmitClick();
      return send(t("Virtual Try-on"), { example_id: defaultData?.id, ...tryOnRequest(values) });
    },
  }));

  const lacksMask = refusals > 0 && needsMask(toolType, model) && !maskImage;
  const modelTitle = (
    <>
      <span>
        {t("Model")} <span className="text-foreground-tertiary">{t("(Optional)")}</span>
      </span>
      <Button
        type="button"
        size="sm"
        onClick={() => {
          setTakesPicture(!takesPicture);
          change({ model: null });
        }}
      >
        <QIconComponent
          name={`lumora_common_system_${takesPicture ? "edit" : "upload"}`}
          size={14}
        />
        {takesPicture ? t("Prompt") : t("Upload")}
      </Button>
    </>
  );
  return (
    <>
      <ToggleSwitch
        value={toolType}
        onChange={(value, index) => {
          onToolTypeChange(index);
          const next = toolTypes.find((one) => one.value === value);
          if (next) change({ toolType: next.value, productImage: null, model: "" });
        }}
      >
        {toolTypes.map(({ value, label }) => (
          <ToggleSwitchItem key={value} value={value}>
            {t(label)}
          </ToggleSwitchItem>
        ))}
      </ToggleSwitch>
      <ToolPictureBox
        // An upload for another purpose is given up.
        key={`product ${toolType}`}
        title={t("Product Image")}
        sessionId={sessionId}
        value={productImage}
        onChange={(productImage) => setValues((last) => ({ ...last, productImage }))}
        className="h-50.5"
      />
      {takesPicture ? (
        <ModelPictureBox
          key={`model ${toolType}`}
          title={modelTitle}
          sessionId={sessionId}
          value={modelPicture}
          onChange={(model) => change({ model })}
          isPaintable={toolType === "jewelry"}
          painting={painting}
          onPainted={(mask) => {
            setPainting(mask);
            setValues((last) => ({ ...last, maskImage: mask.key }));
          }}
          lacksPainting={lacksMask}
          refusals={refusals}
        />
      ) : (
        <section className="mb-6 flex flex-col gap-2">
          <div className="flex min-h-6 items-center justify-between text-sm">{modelTitle}</div>
          <Textarea
            aria-label={t("Model prompt")}
            placeholder={t("Model prompt")}
            value={typeof model === "string" ? model : ""}
            maxLength={500}
            showCount
            className="h-25"
            onChange={({ target }) => setValues((last) => ({ ...last, model: target.value }))}
          />
        </section>
      )}
      {!(takesPicture && toolType === "jewelry") && (
        <AspectRatioSelect
          title={t("Aspect Ratio")}
          value={aspectRatio}
          onChange={(aspectRatio) => setValues((last) => ({ ...last, aspectRatio }))}
        />
      )}
    </>
  );
}
