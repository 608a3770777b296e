import { useEffect } from "react";
import { reporter } from "#app";
import { LongToShortType } from "#app/contract";
import { useTranslation } from "#i18n";
import { Button, QIconComponent } from "#ui";
import { DownloadButton } from "../../wizard/results/download-button.tsx";
import type { ResultLayout } from "../../wizard/results/result-layout.ts";
import { useResultDownloads } from "../../wizard/results/use-result-downloads.ts";
import { useResultSelection } from "../../wizard/results/use-result-selection.ts";
import { WizardFooter } from "../../wizard/wizard-footer.tsx";
import { type LongToShortResult, LongToShortResultList } from "./long-to-short-result-list.tsx";
import { useCaptionsHandOff } from "./use-captions-hand-off.tsx";

interface LongToShortResultsProps {
  result: LongToShortResult;
  layout: ResultLayout;
}

/**
 * The clips of a long video, or the one that was left whole. They are downloaded, and lead on to
 * captions. Fills the rest of a column.
 */
export function LongToShortResults({ result, layout }: LongToShortResultsProps) {
  const { t } = useTranslation();
  const { type, results } = result;
  const isWhole = type === LongToShortType.NO_CLIPPING;
  const [whole] = results;
  const { selected, toggle } = useResultSelection(isWhole ? results.slice(0, 1) : results);
  const { downloadAll, isDownloading } = useResultDownloads();
  const { editLoadingResult, onEdit, dialog } = useCaptionsHandOff();
  useEffect(() => reporter.onSmartClipShowBatchDownload(), []);
  const download = () => {
    if (isWhole) reporter.onSmartClipDownload();
    else reporter.onSmartClipBatchDownload();
    void downloadAll(selected);
  };
  return (
    <>
      <div className="min-h-0 flex-1 overflow-y-auto">
        <LongToShortResultList
          layout={layout}
          result={result}
          selectResults={selected}
          editLoadingResult={editLoadingResult}
          onSelectChanged={toggle}
          onEdit={onEdit}
        />
      </div>
      <WizardFooter className={isWhole ? "border-t-0" : undefined}>
        {isWhole && whole && (
          <Button
            type="button"
            size="lg"
            loading={editLoadingResult !== undefined}
            onClick={() => onEdit(whole)}
          >
            {!editLoadingResult && (
              <QIconComponent name="lumora_common_system_trim" className="size-5!" />
            )}
            {t("Edit")}
          </Button>
        )}
        <DownloadButton
          isDownloading={isDownloading}
          disabled={selected.length === 0}
          onClick={download}
        />
      </WizardFooter>
      {dialog}
    </>
  );
}
