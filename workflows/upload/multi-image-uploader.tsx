import { type Ref, useImperativeHandle, useState } from "react";
import { usePictureSources } from "#app";
import { useTranslation } from "#i18n";
import { cn, QIconComponent } from "#ui";
import { ImagePreviewModal } from "../preview/image-preview-modal.tsx";
import { ImageTile } from "./image-tile.tsx";
import {
  type UploadedImagesOptions,
  type UploadedPicture,
  useUploadedImages,
} from "./use-uploaded-images.ts";

export interface MultiImageUploaderHandle {
  /** Those that are stored, in their order. */
  readonly images: UploadedPicture[];
  /** Puts other pictures in the place of all there are. */
  resetImages: (pictures: readonly UploadedPicture[]) => void;
}

interface MultiImageUploaderProps extends Omit<UploadedImagesOptions, "accept" | "maxNumber"> {
  accept?: string;
  maxNumber?: number;
  /** Below the prompt of the empty box. */
  hint?: string;
  /** Whether a picture may be dragged in out of another page. */
  enableDomDragUpload?: boolean;
  className?: string;
  ref?: Ref<MultiImageUploaderHandle>;
}

/** A box for several pictures. */
export function MultiImageUploader({
  accept = "image/png,image/jpeg,image/jpg,image/webp",
  maxNumber = 5,
  hint,
  enableDomDragUpload = true,
  className,
  ref,
  ...options
}: MultiImageUploaderProps) {
  const { t } = useTranslation();
  const { images, error, add, addAddress, remove, reset } = useUploadedImages({
    ...options,
    accept,
    maxNumber,
  });
  const [previewedId, setPreviewedId] = useState<string>();
  const { isDraggedOver, boxEvents } = usePictureSources({
    onFiles: (files) => void add(files),
    onAddress: (address, way) => void addAddress(address, way),
    takesDraggedAddresses: enableDomDragUpload,
  });
  useImperativeHandle(ref, () => ({
    images: images.filter(({ status }) => status === "completed"),
    resetImages: reset,
  }));

  const prompt = t("Drag/paste and drop file here");
  const picker = (
    <input
      type="file"
      multiple
      accept={accept}
      aria-label={prompt}
      className="absolute inset-0 size-full cursor-pointer opacity-0"
      onChange={({ target }) => {
        void add([...(target.files ?? [])]);
        // The same file may be chosen again.
        target.value = "";
      }}
    />
  );
  const previewed = images.find(({ id }) => id === previewedId);
  const previewAddress = previewed && addressOf(previewed);
  return (
    <div>
      <div
        {...boxEvents}
        className={cn(
          "relative min-h-14 overflow-hidden rounded-lg border border-neutral-6 border-dashed bg-container text-sm transition-colors",
          images.length === 0 && "hover:border-brand-hover",
          error && "border-negative",
          isDraggedOver && "border-brand",
          className,
        )}
      >
        {images.length === 0 ? (
          <div className="flex items-center justify-center gap-3 p-2 has-focus-visible:outline-2 has-focus-visible:outline-brand">
            {picker}
            <QIconComponent name="lumora_common_system_upload" size={28} />
            <div>
              <p>{prompt}</p>
              {hint && <p className="text-foreground-tertiary text-xs">{hint}</p>}
            </div>
          </div>
        ) : (
          <ul className="flex max-h-40 flex-wrap gap-2 overflow-y-auto p-2">
            {images.length < maxNumber && (
              <li className="relative flex size-10 flex-col items-center justify-center rounded-md border border-neutral-6 border-dashed text-[10px] leading-tight hover:border-brand-hover has-focus-visible:outline-2 has-focus-visible:outline-brand">
                {picker}
                <QIconComponent name="lumora_common_system_add1" size={14} />
                <span className="max-w-full truncate">{t("upload")}</span>
              </li>
            )}
            {images.map((picture, index) => (
              <ImageTile
                key={picture.id}
                picture={picture}
                caption={`${t("Image")} ${index + 1}`}
                isPreviewed={picture === previewed && previewAddress !== undefined}
                onPreview={() => addressOf(picture) && setPreviewedId(picture.id)}
                onDelete={() => remove(picture.id)}
              />
            ))}
          </ul>
        )}
        {isDraggedOver && (
          <div className="pointer-events-none absolute inset-0 flex items-center justify-center bg-brand-subtle">
            {t("Drag here to upload")}
          </div>
        )}
      </div>
      {error && (
        <p role="alert" className="mt-1 text-negative text-xs">
          {error}
        </p>
      )}
      {previewed && previewAddress && (
        <ImagePreviewModal
          src={previewAddress}
          title={previewed.name}
          onClose={() => setPreviewedId(undefined)}
        />
      )}
    </div>
  );
}

/** A picture that was refused, or is still to come, has none. */
const addressOf = ({ remoteUrl, originUrl }: UploadedPicture) => remoteUrl ?? originUrl;
