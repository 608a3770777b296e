import { useAtomValue } from "jotai";
import { useEffect, useState } from "react";
import { getErrorMsgFromServer, toast } from "#app";
import type { ExportParameters } from "#app/contract";
import { useTranslation } from "#i18n";
import { Button, Popover, PopoverContent, PopoverTrigger, QIconComponent } from "#ui";
import { durationAtom } from "../state/playback.ts";
import { projectMetaAtom } from "../state/project.ts";
import { ExportPanel } from "./export-panel.tsx";
import { exportCountAtom, leaveExports, showAllRunning, startExport } from "./exports.ts";
import { useOpenLibrary } from "./use-open-library.ts";

/** Opens the form of an export, and counts those that run. */
export function ExportButton() {
  const { t } = useTranslation();
  const { project_id: projectId, risk_result: risk = 0 } = useAtomValue(projectMetaAtom);
  const hasFilm = useAtomValue(durationAtom) > 0;
  const [isOpen, setOpen] = useState(false);
  useEffect(() => leaveExports, []);

  const start = async (parameters: ExportParameters) => {
    try {
      await startExport(projectId, parameters, {
        onLost: () => toast.info(t("The export goes on. You will find the file in your assets.")),
        onSubtitlesMissing: () => toast.error(t("Export subtitle failed")),
      });
      setOpen(false);
    } catch (error) {
      toast.error(getErrorMsgFromServer(error) || t("The export could not be started"));
    }
  };

  return (
    <div className="flex shrink-0 items-center gap-4">
      <ExportingIndicator />
      <Popover open={isOpen} onOpenChange={setOpen}>
        <PopoverTrigger asChild>
          <Button id="btnExportId" variant="brand" size="lg" disabled={risk > 0 || !hasFilm}>
            <QIconComponent name="lumora_common_system_download" size={16} />
            {t("Export")}
          </Button>
        </PopoverTrigger>
        <PopoverContent align="end" sideOffset={8} className="w-104">
          <ExportPanel onExport={start} />
        </PopoverContent>
      </Popover>
    </div>
  );
}

function ExportingIndicator() {
  const { t } = useTranslation();
  const openLibrary = useOpenLibrary();
  const count = useAtomValue(exportCountAtom);
  if (count === 0) return null;
  return (
    <div className="flex items-center text-sm">
      <Button variant="ghost" size="text" onClick={showAllRunning}>
        <QIconComponent name="lumora_common_system_download" size={16} className="animate-bounce" />
        {t("Exporting")} ({count})
      </Button>
      <Button variant="link" size="text" onClick={openLibrary}>
        {t("View")}
      </Button>
    </div>
  );
}
