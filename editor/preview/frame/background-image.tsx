import { useEffect, useEffectEvent, useState } from "react";
import {
  getMaterialDetail,
  ImageUploader,
  toast,
  uploadFailure,
  uploadMaterialComplete,
} from "#app";
import { useTranslation } from "#i18n";
import type { MediaFile } from "../engine/blockmere.ts";
import { isAbove1080p } from "./background.ts";

interface BackgroundImageProps {
  /** Storage key of the present picture; empty for none. */
  path: string;
  onChange: (image: MediaFile) => Promise<void>;
}

/** The box for the picture behind the film. */
export function BackgroundImage({ path, onChange }: BackgroundImageProps) {
  const { t } = useTranslation();
  const [shown, show] = useState({ path: "", url: "" });
  const isShown = useEffectEvent(() => path === shown.path);

  useEffect(() => {
    // A picture that was taken here is shown already. Brought again, it would stop the next upload.
    if (!path || isShown()) return;
    let isWanted = true;
    getMaterialDetail(path).then(
      ({ url }) => isWanted && show({ path, url }),
      (error) => console.warn("The background picture can't be shown:", error),
    );
    return () => {
      isWanted = false;
    };
  }, [path]);

  const reportFailure = (error: unknown) => {
    console.error("The background picture was not taken:", error);
    toast.error(t(uploadFailure(error, "upload failed, please try again")));
  };
  return (
    <ImageUploader
      concise
      scene="user_material"
      src={shown.url}
      onUploadComplete={async ({ id, key }) =>
        (await uploadMaterialComplete({ material_id: id, material_key: key })).url
      }
      onAfterUpload={({ width, height }) => {
        if (!isAbove1080p(width, height)) return true;
        toast.error(t("The image resolution is too high, please upload the image below 1080p."));
        return false;
      }}
      onSrcChange={(image) => {
        if (!image) return;
        const { url, filePath, width, height } = image;
        show({ path: filePath, url });
        onChange({ url, filePath, assetInfo: { width, height } }).catch(reportFailure);
      }}
      onUploadError={reportFailure}
    />
  );
}
