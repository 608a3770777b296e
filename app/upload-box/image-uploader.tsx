/*
 * Draws the box and joins two hooks: one turns drops and pastes into files or addresses, the other
 * checks, stores and shows the picture. A file chosen in the hidden input takes the same path as a
 * dropped one. Because the whole box is a label, a click on it opens the file dialog. The prompt
 * gives way to the preview, and progress and the drag notice lie over both.
 */
import { type ReactNode, type Ref, useImperativeHandle } from "react";
import { useTranslation } from "#i18n";
import { Button, cn, Progress, QIconComponent } from "#ui";
import { usePictureSources } from "./use-picture-sources.ts";
import { type PictureRules, usePictureUpload } from "./use-picture-upload.ts";

export interface ImageUploaderHandle {
  /** Takes the picture at a web address. */
  upload: (address: string) => void;
}

/**
 * The upload rules need accept, but here it may be left out, since the component has a default for
 * it.
 */
export interface ImageUploaderProps extends Omit<PictureRules, "accept"> {
  accept?: string;
  /** Below the prompt of the empty box. */
  hint?: ReactNode;
  /** Marks the border. */
  invalid?: boolean;
  /** For a small box: no prompt, hint and error text. */
  concise?: boolean;
  /**
   * The button appears only while a picture is shown, so it can't be used to stop a first upload.
   */
  canDelete?: boolean;
  /** Whether a picture may be dragged in out of another page. */
  enableDomDragUpload?: boolean;
  /** Lies over the picture. */
  children?: ReactNode;
  ref?: Ref<ImageUploaderHandle>;
}

/** A box for one picture, which it stores and shows; it fills the room that it is given. */
export function ImageUploader({
  hint,
  invalid = false,
  concise = false,
  canDelete = false,
  enableDomDragUpload = true,
  accept = "image/png,image/jpeg",
  children,
  ref,
  ...rules
}: ImageUploaderProps) {
  const { t } = useTranslation();
  // Accept goes to the hook as well as to the input, because dropped and pasted files never pass
  // the input's filter. An error may be an empty text, so the border tests for undefined while the
  // message tests for words.
  const { shown, error, progress, isUploading, take, takeAddress, remove } = usePictureUpload({
    accept,
    ...rules,
  });
  // The box holds one picture: further files are ignored, and an empty list, as after a cancelled
  // choice, changes nothing.
  const takeFirst = ([file]: File[]) => void (file && take(file));
  const { isDraggedOver, boxEvents } = usePictureSources({
    onFiles: takeFirst,
    onAddress: takeAddress,
    takesDraggedAddresses: enableDomDragUpload,
  });
  // Without a dependency list the handle is renewed on each render, so it calls the current
  // takeAddress, which looks at what is shown now. An empty address is ignored. As "dropped", a
  // failure is written in the box instead of a toast, and the file is named "dropped-image.png".
  useImperativeHandle(ref, () => ({
    upload: (address) => void (address && takeAddress(address, "dropped")),
  }));

  // Also names the input for screen readers, so a concise box has a label though it shows no text.
  const prompt = t("Drag/paste and drop file here");
  return (
    <label
      {...boxEvents}
      className={cn(
        "relative flex size-full cursor-pointer flex-col items-center justify-center gap-2 overflow-hidden rounded-lg border border-neutral-6 border-dashed bg-container p-2 text-center transition-colors hover:border-brand-hover has-focus-visible:outline-2 has-focus-visible:outline-brand has-focus-visible:outline-offset-2",
        (invalid || error !== undefined) && "border-negative",
        isDraggedOver && "border-brand",
      )}
    >
      <input
        type="file"
        accept={accept}
        aria-label={prompt}
        aria-invalid={invalid || error !== undefined}
        className="sr-only"
        onChange={({ target }) => {
          // The files are copied into an array before the input is cleared, which empties its own
          // list.
          takeFirst([...(target.files ?? [])]);
          // The same file may be chosen again.
          target.value = "";
        }}
      />
      {!shown && !isUploading && concise && (
        <QIconComponent name="lumora_common_system_add1" size={20} />
      )}
      {!shown && !isUploading && !concise && (
        <>
          <QIconComponent name="lumora_common_system_upload" size={28} />
          <span className="text-sm">{prompt}</span>
          {hint && <span className="text-foreground-tertiary text-xs">{hint}</span>}
          {error && <span className="text-negative text-xs">{error}</span>}
        </>
      )}
      {shown && (
        <img src={shown} alt={t("Preview")} className="absolute inset-0 size-full object-contain" />
      )}
      {children}
      {shown && canDelete && (
        <Button
          type="button"
          size="chevron"
          aria-label={t("Delete")}
          className="absolute top-2 right-2"
          onClick={remove}
        >
          <QIconComponent name="lumora_common_system_delete" size={16} />
        </Button>
      )}
      {isUploading && (
        <div className="absolute inset-0 flex flex-col items-center justify-center gap-2 bg-neutral-2/95 text-sm">
          {t("Uploading...")}
          <Progress
            variant="process"
            value={progress}
            aria-label={t("Uploading...")}
            className="w-2/5"
          />
        </div>
      )}
      {isDraggedOver && (
        <div className="absolute inset-0 flex items-center justify-center bg-brand-subtle/95 text-brand text-sm">
          {t("Drag here to upload")}
        </div>
      )}
    </label>
  );
}
