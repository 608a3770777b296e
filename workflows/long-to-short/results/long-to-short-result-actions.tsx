import { reporter, secondToTime, useDownload, useErrorToast } from "#app";
import { type ClipResult, LongToShortType } from "#app/contract";
import { useTranslation } from "#i18n";
import { SimpleTooltip, ToolButton } from "#ui";
import { fileNameOf } from "../../wizard/results/file-name.ts";

interface LongToShortResultActionsProps {
  item: { type: LongToShortType; result: ClipResult };
  /** The clip that is being prepared for the editor. */
  editLoadingResult?: ClipResult;
  onEdit: (clip: ClipResult) => void;
}

/** Says where a clip comes from, and leads on with it. */
export function LongToShortResultActions({
  item: { type, result },
  editLoadingResult,
  onEdit,
}: LongToShortResultActionsProps) {
  const { t } = useTranslation();
  const showError = useErrorToast();
  const { isDownloading, downloadFile } = useDownload();
  const download = () => {
    reporter.onSmartClipDownload();
    downloadFile(result.url, fileNameOf(result)).catch(showError);
  };
  return (
    <div className="flex h-8 items-center justify-end gap-1 text-[11px] text-foreground-tertiary">
      <Source type={type} segments={result.draft_segments ?? []} />
      <ToolButton
        size="chevron"
        icon="lumora_common_system_trim"
        label={t("Edit")}
        loading={editLoadingResult?.key === result.key}
        onClick={() => onEdit(result)}
      />
      <ToolButton
        size="chevron"
        icon="lumora_common_system_download"
        label={t("Download")}
        loading={isDownloading(result.url)}
        onClick={download}
      />
    </div>
  );
}

interface SourceProps {
  type: LongToShortType;
  segments: NonNullable<ClipResult["draft_segments"]>;
}

/** The parts of the long video that the clip shows. */
function Source({ type, segments }: SourceProps) {
  const { t } = useTranslation();
  const first = segments[0];
  const last = segments.at(-1);
  if (!first || !last || type === LongToShortType.NO_CLIPPING) return null;
  const range = (start: number, end: number) =>
    `${secondToTime(start, false)}-${secondToTime(end, false)}`;
  if (type === LongToShortType.RAW_CLIPS_EXTRACTION) {
    return (
      <span className="mr-auto truncate">
        {t("lts.clips.from")}: {range(first.start, last.end)}
      </span>
    );
  }
  const ranges = segments.map(({ start, end }) => range(start, end));
  return (
    <SimpleTooltip content={<span className="whitespace-pre">{ranges.join("\n")}</span>}>
      <span className="mr-auto truncate">
        {t("lts.storyline.from")} {segments.length}{" "}
        {t(segments.length === 1 ? "original segment" : "original segments")}
      </span>
    </SimpleTooltip>
  );
}
