import { useState } from "react";
import { useFileDrop } from "#app";
import { useTranslation } from "#i18n";
import { cn, QIconComponent } from "#ui";
import { MaterialPreview } from "./material-preview.tsx";
import { MaterialTile } from "./material-tile.tsx";
import type { Material } from "./read-material.ts";
import { type MaterialsOptions, useMaterials } from "./use-materials.ts";

const usualTypes =
  "video/mp4,video/quicktime,video/mov,image/png,image/jpg,image/jpeg,image/webp,image/bmp";

interface MaterialsUploaderProps extends Omit<MaterialsOptions, "acceptedTypes"> {
  acceptedTypes?: string;
  /** Marks the box. */
  invalid?: boolean;
  /** What the field of a form gives its control. */
  id?: string;
  "aria-describedby"?: string;
}

/** Takes the films and pictures that a video is to be made of. */
export function MaterialsUploader({
  acceptedTypes = usualTypes,
  invalid = false,
  id,
  "aria-describedby": describedBy,
  ...options
}: MaterialsUploaderProps) {
  const { t } = useTranslation();
  const { materials, add, remove, toggle } = useMaterials({ ...options, acceptedTypes });
  const [previewed, setPreviewed] = useState<Material>();
  const { isDraggedOver, dropEvents } = useFileDrop(({ files }) => void add(files));
  const isEmpty = materials.length === 0;

  const picker = (
    <input
      id={id}
      type="file"
      multiple
      accept={acceptedTypes}
      aria-invalid={invalid || undefined}
      aria-describedby={describedBy}
      className="absolute inset-0 size-full cursor-pointer opacity-0"
      onChange={({ target }) => {
        void add([...(target.files ?? [])]);
        // The same file may be chosen again.
        target.value = "";
      }}
    />
  );
  return (
    <div
      {...dropEvents}
      className={cn(
        "relative h-45 overflow-hidden rounded-lg border border-neutral-6 border-dashed bg-container text-sm transition-colors",
        isEmpty && "hover:border-brand-hover",
        invalid && "border-negative",
        isDraggedOver && "border-brand",
      )}
    >
      {isEmpty ? (
        <div className="flex size-full flex-col items-center justify-center gap-2 text-center has-focus-visible:outline-2 has-focus-visible:outline-brand">
          {picker}
          <QIconComponent name="lumora_common_system_upload" size={28} />
          <span>{t("Drag and drop file here")}</span>
          <span className="text-foreground-tertiary text-xs">
            {t("only supports MP4, MOV, PNG, JPG, BMP, WebP")}
          </span>
        </div>
      ) : (
        <ul className="flex h-full flex-wrap content-start gap-3 overflow-y-auto p-3">
          <li className="relative flex size-20 flex-col items-center justify-center gap-1 rounded-md border border-neutral-6 border-dashed text-xs hover:border-brand-hover has-focus-visible:outline-2 has-focus-visible:outline-brand">
            {picker}
            <QIconComponent name="lumora_common_system_add1" size={20} />
            {t("upload")}
          </li>
          {materials.map((material) => (
            <MaterialTile
              key={material.id}
              material={material}
              onToggle={() => toggle(material)}
              onPreview={() => setPreviewed(material)}
              onDelete={() => remove(material)}
            />
          ))}
        </ul>
      )}
      {isDraggedOver && (
        <div className="pointer-events-none absolute inset-0 flex items-center justify-center bg-brand-subtle">
          {t("Drag here to upload")}
        </div>
      )}
      {previewed && (
        <MaterialPreview material={previewed} onClose={() => setPreviewed(undefined)} />
      )}
    </div>
  );
}
