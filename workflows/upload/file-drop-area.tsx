import { type ReactNode, useId } from "react";
import { useFileDrop } from "#app";
import { useTranslation } from "#i18n";
import { cn, QIconComponent } from "#ui";

interface FileDropAreaProps {
  /** What the file picker offers, as a file input takes it. */
  accept: string;
  onFile: (file: File) => void;
  /** Below the prompt. */
  hint?: ReactNode;
  /** In place of the prompt while a file is held over the area. */
  dropPrompt?: string;
  /** Why there is no file yet; it also marks the border. */
  error?: string;
  disabled?: boolean;
}

/** Takes one file by click or drop. */
export function FileDropArea({
  accept,
  onFile,
  hint,
  dropPrompt,
  error,
  disabled,
}: FileDropAreaProps) {
  const { t } = useTranslation();
  const errorId = useId();
  const takeFirst = (files: FileList | null) => {
    const file = files?.[0];
    if (file && !disabled) onFile(file);
  };
  const { isDraggedOver, dropEvents } = useFileDrop(({ files }) => takeFirst(files));
  const prompt = t("Drag and drop or click to upload file");
  return (
    <label
      {...dropEvents}
      className={cn(
        "flex h-45 cursor-pointer flex-col items-center justify-center gap-2 rounded-lg border border-neutral-6 border-dashed bg-container p-4 text-center text-sm transition-colors hover:border-brand-hover has-focus-visible:outline-2 has-focus-visible:outline-brand has-focus-visible:outline-offset-2",
        error && "border-negative",
        isDraggedOver && !disabled && "border-brand bg-brand-subtle",
        disabled && "cursor-not-allowed opacity-50",
      )}
    >
      <input
        type="file"
        accept={accept}
        disabled={disabled}
        aria-label={prompt}
        aria-invalid={error !== undefined}
        aria-describedby={error && errorId}
        className="sr-only"
        onChange={({ target }) => {
          takeFirst(target.files);
          // The same file may be chosen again.
          target.value = "";
        }}
      />
      <QIconComponent name="lumora_common_system_upload" size={28} />
      <span>
        {isDraggedOver && !disabled ? (dropPrompt ?? t("Release to upload file")) : prompt}
      </span>
      {hint && <span className="text-foreground-tertiary text-xs">{hint}</span>}
      {error && (
        <span id={errorId} role="alert" className="text-balance text-negative text-xs">
          {error}
        </span>
      )}
    </label>
  );
}
