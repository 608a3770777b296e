import { downloadFile, exportSubtitleFile, reporter, toast } from "#app";
import type { SubtitleFileRequest } from "#app/contract";
import { store } from "#app/store";
import { useTranslation } from "#i18n";
import {
  Button,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuLabel,
  DropdownMenuTrigger,
  QIconComponent,
  SimpleTooltip,
} from "#ui";
import { saveEditorProject } from "../../saving/save-project.ts";
import { projectInfoAtom, projectMetaAtom } from "../../state/project.ts";

type SubtitleFormat = SubtitleFileRequest["subtitle_format"];

const formats: { format: SubtitleFormat; label: string }[] = [
  { format: "srt", label: "SRT" },
  { format: "ass", label: "ASS" },
  { format: "xml", label: "XML" },
  { format: "webvtt", label: "WebVTT" },
];

/** Saves the captions as a file of their own. */
export function SubtitleExportMenu() {
  const { t } = useTranslation();

  const exportAs = async (format: SubtitleFormat, label: string) => {
    const { project_id: projectId } = store.get(projectMetaAtom);
    if (!projectId) {
      toast.error(t("Project ID not found"));
      return;
    }
    reporter.onSubtitleExport(label);
    try {
      // Read now: another project may be open by the time this one is saved.
      const name = store.get(projectInfoAtom).name || "subtitle";
      // The service writes the captions of the stored draft.
      await saveEditorProject(projectId);
      const file = await exportSubtitleFile(projectId, { name, subtitle_format: format });
      if (!file.subtitle_url) throw new Error("No download URL received from server");
      await downloadFile(file.subtitle_url, `${name}.${format}`);
    } catch (error) {
      console.error("Export subtitle failed:", error);
      toast.error(t("Export subtitle failed"));
    }
  };

  return (
    <DropdownMenu>
      <SimpleTooltip content={t("Export the subtitle file separately.")}>
        <DropdownMenuTrigger asChild>
          <Button variant="icon" size="icon" aria-label={t("Export the subtitle file separately.")}>
            <QIconComponent name="lumora_common_system_download" size={16} />
          </Button>
        </DropdownMenuTrigger>
      </SimpleTooltip>
      <DropdownMenuContent align="end">
        <DropdownMenuLabel>{t("Export subtitle as")}</DropdownMenuLabel>
        {formats.map(({ format, label }) => (
          <DropdownMenuItem key={format} onSelect={() => exportAs(format, label)}>
            {label}
          </DropdownMenuItem>
        ))}
      </DropdownMenuContent>
    </DropdownMenu>
  );
}
