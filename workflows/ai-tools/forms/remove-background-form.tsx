import { useEffect, useImperativeHandle, useRef, useState } from "react";
import { useSearchParams } from "react-router";
import { type ImageUploaderHandle, reporter } from "#app";
import type { MattingSample } from "#app/contract";
import { useTranslation } from "#i18n";
import type { ToolFormProps } from "../tool-task.ts";
import { type ToolPicture, ToolPictureBox } from "./tool-picture-box.tsx";
import { useToolSubmit } from "./use-tool-submit.ts";

/** Sends one picture to be cut out. The page's address may hand it over, as `url`. */
export function RemoveBackgroundForm({
  defaultData,
  onFormValidChange,
  ref,
}: ToolFormProps<MattingSample>) {
  const { t } = useTranslation();
  const [query] = useSearchParams();
  const [sessionId] = useState(() => crypto.randomUUID());
  const [image, setImage] = useState<ToolPicture | null>(null);
  const { isSubmitted, send } = useToolSubmit("remove-background");
  const box = useRef<ImageUploaderHandle>(null);

  const address = query.get("url") ?? "";
  useEffect(() => box.current?.upload(address), [address]);
  useEffect(() => {
    if (defaultData) setImage({ key: defaultData.image, url: defaultData.image_url });
  }, [defaultData]);

  const isValid = Boolean(image?.key);
  useEffect(() => onFormValidChange(isValid), [onFormValidChange, isValid]);

  useImperativeHandle(ref, () => ({
    isNeedConfirm: image !== null && !isSubmitted,
    async submit() {
      reporter.onRemoveBackgroundSubmitClick();
      return send(t("Remove Background"), {
        project_id: image?.businessId ?? "",
        lumora_tool_type: "image_matting",
        params: { image: image?.key ?? "" },
      });
    },
  }));

  return (
    <ToolPictureBox
      ref={box}
      title={t("The image to be processed")}
      sessionId={sessionId}
      value={image}
      onChange={setImage}
    />
  );
}
