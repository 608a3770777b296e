import { useEffect, useImperativeHandle, useState } from "react";
import { reporter } from "#app";
import type { AiToolsResources, BackgroundSample } from "#app/contract";
import { useTranslation } from "#i18n";
import type { ToolFormProps } from "../tool-task.ts";
import { AspectRatioSelect } from "./aspect-ratio-select.tsx";
import { BackgroundPresets } from "./background-presets.tsx";
import { type ToolPicture, ToolPictureBox } from "./tool-picture-box.tsx";
import { useToolSubmit } from "./use-tool-submit.ts";

interface AiBackgroundFormProps extends ToolFormProps<BackgroundSample> {
  backgroundPresets?: AiToolsResources["bg_for_replace"];
}

const noPresets: AiToolsResources["bg_for_replace"] = [];

/** Puts a product on another background. */
export function AiBackgroundForm({
  defaultData,
  backgroundPresets = noPresets,
  onFormValidChange,
  ref,
}: AiBackgroundFormProps) {
  const { t } = useTranslation();
  const [sessionId] = useState(() => crypto.randomUUID());
  const [product, setProduct] = useState<ToolPicture | null>(null);
  // A preset is a background too: the one whose key is chosen is marked.
  const [background, setBackground] = useState<ToolPicture | null>(null);
  const [aspectRatio, setAspectRatio] = useState("1:1");
  const [category, setCategory] = useState<string>();
  const { isSubmitted, send } = useToolSubmit("ai-background");

  useEffect(() => setCategory(backgroundPresets[0]?.category), [backgroundPresets]);
  useEffect(() => {
    if (!defaultData) return;
    const { background_image_id: id, background_image: key = "" } = defaultData;
    setProduct({ key: defaultData.product_image, url: defaultData.product_url });
    setAspectRatio(defaultData.product_ratio ?? "1:1");
    const found = backgroundPresets.find(({ items }) => items.some((item) => item.id === id));
    const preset = found?.items.find((item) => item.id === id);
    if (found) setCategory(found.category);
    setBackground(preset ?? { key, url: defaultData.background_url });
  }, [defaultData, backgroundPresets]);

  const isValid = Boolean(product?.key && background?.key);
  useEffect(() => onFormValidChange(isValid), [onFormValidChange, isValid]);

  useImperativeHandle(ref, () => ({
    isNeedConfirm: (product !== null || background !== null) && !isSubmitted,
    async submit() {
      reporter.onAiBackgroundSubmitClick();
      return send(t("AI Background"), {
        project_id: product?.businessId ?? background?.businessId ?? "",
        lumora_tool_type: "replace_background",
        params: {
          product_image: product?.key ?? "",
          background_image: background?.key ?? "",
          product_ratio: aspectRatio,
        },
      });
    },
  }));

  return (
    <>
      <ToolPictureBox
        title={t("Product Image")}
        sessionId={sessionId}
        value={product}
        onChange={setProduct}
      />
      <ToolPictureBox
        title={t("Background image")}
        sessionId={sessionId}
        value={background}
        onChange={setBackground}
      />
      {category !== undefined && (
        <BackgroundPresets
          categories={backgroundPresets}
          category={category}
          onCategoryChange={setCategory}
          selectedKey={background?.key}
          onSelect={({ key, url }) => setBackground({ key, url })}
        />
      )}
      <AspectRatioSelect title={t("Aspect Ratio")} value={aspectRatio} onChange={setAspectRatio} />
    </>
  );
}
