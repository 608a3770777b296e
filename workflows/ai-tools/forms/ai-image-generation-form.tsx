import { useEffect, useEffectEvent, useId, useImperativeHandle, useRef, useState } from "react";
import { newUploadId, reporter } from "#app";
import type { ImageParameters, ImageSample } from "#app/contract";
import { useTranslation } from "#i18n";
import { SimpleSelect, Textarea } from "#ui";
import {
  MultiImageUploader,
  type MultiImageUploaderHandle,
} from "../../upload/multi-image-uploader.tsx";
import type { ToolFormProps } from "../tool-task.ts";
import { AspectRatioSelect } from "./aspect-ratio-select.tsx";
import { sizeFault } from "./tool-picture-box.tsx";
import { useToolSubmit } from "./use-tool-submit.ts";

const MOST_IMAGES = 5;
const MAX_PIXELS = 3000;
const counts: readonly ImageParameters["batch_cnt"][] = ["1", "2", "3", "4"];

/** Makes pictures to a text, perhaps with things out of other pictures. */
export function AiImageGenerationForm({
  defaultData,
  onFormValidChange,
  ref,
}: ToolFormProps<ImageSample>) {
  const { t } = useTranslation();
  const [sessionId] = useState(() => crypto.randomUUID());
  const [prompt, setPrompt] = useState("");
  const [aspectRatio, setAspectRatio] = useState("1:1");
  const [count, setCount] = useState(counts[0] ?? "1");
  const uploader = useRef<MultiImageUploaderHandle>(null);
  const { isSubmitted, send } = useToolSubmit("ai-image-generation");
  const promptId = useId();
  const countTitleId = useId();

  const fill = useEffectEvent(({ prompt, product_ratio = "1:1", images = [] }: ImageSample) => {
    setPrompt(prompt ? t.global.getText(prompt) : "");
    setAspectRatio(product_ratio);
    uploader.current?.resetImages(
      images.map(({ url, key }) => ({
        id: newUploadId(),
        name: "",
        status: "completed",
        progress: 100,
        remoteUrl: url,
        key,
      })),
    );
  });
  useEffect(() => {
    if (defaultData) fill(defaultData);
  }, [defaultData]);

  const isValid = prompt !== "";
  useEffect(() => onFormValidChange(isValid), [onFormValidChange, isValid]);

  useImperativeHandle(ref, () => ({
    isNeedConfirm: isValid && !isSubmitted,
    async submit() {
      reporter.onAiImageGenerationSubmitClick();
      const images = uploader.current?.images ?? [];
      const [image1, image2, image3, image4, image5] = images.map(({ key }) => key);
      return send(t("AI Image"), {
        project_id: images.find(({ businessId }) => businessId)?.businessId ?? "",
        lumora_tool_type: "flux2_ai_image",
        params: {
          prompt,
          image1,
          image2,
          image3,
          image4,
          image5,
          product_ratio: aspectRatio,
          batch_cnt: count,
        },
      });
    },
  }));

  return (
    <>
      <section className="mb-6 flex flex-col gap-2">
        <label htmlFor={promptId} className="text-sm">
          {t("Prompt")}
        </label>
        <Textarea
          id={promptId}
          value={prompt}
          maxLength={3000}
          showCount
          placeholder={t(
            "You can generate images directly or upload 1-5 reference images for generation.",
          )}
          className="h-25"
          onChange={({ target }) => setPrompt(target.value)}
        />
      </section>
      <section className="flex flex-col gap-2">
        <h3 className="text-sm">{t("Reference Image (Optional)")}</h3>
        <MultiImageUploader
          ref={uploader}
          scene="ai_tools"
          sessionId={sessionId}
          maxNumber={MOST_IMAGES}
          hint={t({ text: "up to {maxNumber} images", params: { maxNumber: MOST_IMAGES } })}
          onBeforeUpload={({ file, width = 0, height = 0 }) => {
            const fault = sizeFault(file);
            if (fault) return t(fault);
            return (
              Math.max(width, height) <= MAX_PIXELS ||
              t({
                text: "Width and height cannot exceed {maxPixels}px.",
                params: { maxPixels: MAX_PIXELS },
              })
            );
          }}
        />
      </section>
      <AspectRatioSelect
        title={t("Generate Settings")}
        value={aspectRatio}
        onChange={setAspectRatio}
      />
      <section className="flex flex-col gap-2">
        <h3 id={countTitleId} className="text-sm">
          {t("Number of results generated")}
        </h3>
        <SimpleSelect
          aria-labelledby={countTitleId}
          options={counts.map((value) => ({ value }))}
          value={count}
          onValueChange={(value) => setCount(counts.find((one) => one === value) ?? count)}
        />
      </section>
    </>
  );
}
