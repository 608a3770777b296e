import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from "react";
import type { UploadScene } from "#app/contract";
import { useTranslation } from "#i18n";
import { cn, QIconComponent } from "#ui";
import { getImageInfo } from "../lib/media.ts";
import { uploadFile } from "../upload/upload-file.ts";

export interface UploadedImage {
  /** The storage key. */
  filePath: string;
  url: string;
  width: number;
  height: number;
}

/** False or a text refuses the picture; the text says why. */
export type Verdict = boolean | string | undefined;

export interface ImageUploaderHandle {
  /** Takes the picture at a web address. */
  upload: (address: string) => void;
}

export interface ImageUploaderProps {
  scene: UploadScene;
  sessionId?: string;
  accept?: string;
  src?: string;
  hint?: ReactNode;
  invalid?: boolean;
  concise?: boolean;
  canDelete?: boolean;
  enableDomDragUpload?: boolean;
  onBeforeUpload?: (file: File) => Verdict | Promise<Verdict>;
  onUploadComplete?: (stored: { id: string; key: string }) => unknown;
  onAfterUpload?: (size: { width: number; height: number }) => Verdict;
  onSrcChange?: (image: UploadedImage | null) => void;
  onUploadError?: (error: unknown) => void;
  children?: ReactNode;
  ref?: Ref<ImageUploaderHandle>;
}

export function ImageUploader({
  scene,
  sessionId,
  accept = "image/png,image/jpeg",
  src,
  onUploadComplete,
  onSrcChange,
  onUploadError,
  children,
  ref,
}: ImageUploaderProps) {
  const { t } = useTranslation();
  const [shown, show] = useState(src);
  const picker = useRef<HTMLInputElement>(null);

  const take = async (file: File) => {
    onSrcChange?.(null);
    try {
      const stored = await uploadFile(file, { scene, sessionId });
      await onUploadComplete?.({ id: stored.businessId, key: stored.key });
      const info = await getImageInfo(file);
      if (!info) return;
      show(info.originUrl);
      onSrcChange?.({
        filePath: stored.key,
        url: info.originUrl,
        width: info.width,
        height: info.height,
      });
    } catch (error) {
      onUploadError?.(error);
    }
  };
  useImperativeHandle(ref, () => ({
    upload: async (address) => {
      const answer = await fetch(address);
      await take(new File([await answer.blob()], "dropped-image.png"));
    },
  }));

  return (
    <div className={cn("relative size-full rounded-lg border border-dashed")}>
      <button type="button" className="size-full" onClick={() => picker.current?.click()}>
        {shown ? (
          <img src={shown} alt={t("Preview")} className="size-full object-contain" />
        ) : (
          <QIconComponent name="lumora_common_system_upload" size={28} />
        )}
      </button>
      {children}
      <input
        ref={picker}
        type="file"
        accept={accept}
        className="hidden"
        onChange={(event) => {
          const [file] = event.target.files ?? [];
          if (file) void take(file);
        }}
      />
    </div>
  );
}
