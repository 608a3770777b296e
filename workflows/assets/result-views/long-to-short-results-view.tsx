import { useEffect, useState } from "react";
import { reporter } from "#app";
import { LongToShortType } from "#app/contract";
import { useTranslation } from "#i18n";
import { Button, QIconComponent } from "#ui";
import {
  type LongToShortResult,
  LongToShortResultList,
} from "../../results/long-to-short-result-list.tsx";
import type { ResultLayout } from "../../results/result-layout.ts";
import { useCaptionsHandOff } from "../../results/use-captions-hand-off.tsx";
import { useResultDownloads } from "../../results/use-result-downloads.ts";
import { useResultSelection } from "../../results/use-result-selection.ts";
import { DownloadButton } from "./download-button.tsx";
import { ResultsWindow } from "./results-window.tsx";

interface LongToShortResultsViewProps {
  backTitle: string;
  result: LongToShortResult;
  onBack: () => void;
}

/** The clips of a long video, or the one that was left whole. They lead on to captions. */
export function LongToShortResultsView({ backTitle, result, onBack }: LongToShortResultsViewProps) {
  const { t } = useTranslation();
  const { type, results } = result;
  const isWhole = type === LongToShortType.NO_CLIPPING;
  const [whole] = results;
  const [layout, setLayout] = useState<ResultLayout>("list");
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
    <ResultsWindow
      title="Long to short"
      {...{ backTitle, onBack, layout }}
      onLayoutChange={setLayout}
      isShowLayout={!isWhole}
      buttonsClassName={isWhole ? "border-t-0" : undefined}
      buttons={
        <>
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
        </>
      }
    >
      <LongToShortResultList
        layout={layout}
        result={result}
        selectResults={selected}
        editLoadingResult={editLoadingResult}
        onSelectChanged={toggle}
        onEdit={onEdit}
      />
      {dialog}
    </ResultsWindow>
  );
}
