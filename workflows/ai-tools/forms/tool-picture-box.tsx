import { type ReactNode, type Ref, useRef } from "react";
import {
  getImageInfo,
  hasTooManyPixels,
  ImageUploader,
  type ImageUploaderHandle,
  isValidFileType,
} from "#app";
import { useTranslation } from "#i18n";
import { cn } from "#ui";

/** A picture of a form. */
export interface ToolPicture {
  /** Where it is stored; empty while it is on its way. */
  key: string;
  /** Where it can be seen. */
  url?: string;
  /** Of the upload; samples have none. */
  businessId?: string;
}

const PICTURE_TYPES = "image/png, image/jpeg, image/webp, image/bmp";
const LARGEST_PICTURE = 10 * 1024 * 1024;

/** Why a picture is too large to be sent, as a key of the catalogue. */
export const sizeFault = ({ size }: File) =>
  size > LARGEST_PICTURE ? "aiTools.error.imageSize" : undefined;

interface ToolPictureBoxProps {
  title: ReactNode;
  /** Of the form. */
  sessionId: string;
  value: ToolPicture | null;
  onChange: (picture: ToolPicture | null) => void;
  /** Shown in place of the picture. */
  preview?: string;
  /** Lies over the picture. */
  children?: ReactNode;
  className?: string;
  ref?: Ref<ImageUploaderHandle>;
}

/** Takes one picture of a form. */
export function ToolPictureBox({
  title,
  value,
  onChange,
  preview,
  className,
  ...rest
}: ToolPictureBoxProps) {
  const { t } = useTranslation();
  const businessId = useRef<string>(undefined);
  return (
    <section className="flex flex-col gap-2">
      <div className="flex min-h-6 items-center justify-between gap-2 text-sm">{title}</div>
      <div className={cn("h-45", className)}>
        <ImageUploader
          {...rest}
          scene="ai_tools"
          accept={PICTURE_TYPES}
          src={preview ?? value?.url}
          canDelete
          onBeforeUpload={async (file) => {
            const fault = sizeFault(file);
            if (fault) return t(fault);
            if (!isValidFileType(file, PICTURE_TYPES)) return t("Unsupported formats");
            const picture = await getImageInfo(file);
            if (picture) URL.revokeObjectURL(picture.originUrl);
            if (picture && hasTooManyPixels(picture))
              return t("Please keep images under 120 megapixels.");
            onChange({ key: "" });
            return true;
          }}
          onUploadComplete={({ id }) => {
            businessId.current = id;
          }}
          onUploadError={() => onChange(null)}
          onSrcChange={(image) =>
            onChange(
              image && { key: image.filePath, url: image.url, businessId: businessId.current },
            )
          }
        />
      </div>
    </section>
  );
}
