import { useAtomValue } from "jotai";
import { getErrorMsgFromServer, SHORTCUT_ACTIONS, toast, useShortcut } from "#app";
import { useTranslation } from "#i18n";
import { ToolButton } from "#ui";
import { ExportButton } from "../export/export-button.tsx";
import { AutoSaveStatus } from "../saving/auto-save-status.tsx";
import { renameProject } from "../saving/save-project.ts";
import { redo, transcriptHistoryAtom, undo } from "../state/history.ts";
import { projectInfoAtom, projectMetaAtom } from "../state/project.ts";
import { ProjectTitle } from "./project-title.tsx";

/** Above the preview: whether the project is saved, its name, Undo and Redo, the export. */
export function EditorHeader() {
  const { t } = useTranslation();
  const { name } = useAtomValue(projectInfoAtom);
  const { project_id: projectId } = useAtomValue(projectMetaAtom);
  const { past, future } = useAtomValue(transcriptHistoryAtom);
  useShortcut(SHORTCUT_ACTIONS.UNDO, undo);
  useShortcut(SHORTCUT_ACTIONS.REDO, redo);

  const rename = (newName: string) =>
    renameProject(projectId, newName).catch((error) => {
      console.error("The project wasn't renamed:", error);
      const description = getErrorMsgFromServer(error);
      toast.error(t("Failed to rename project"), { description });
    });

  return (
    <header className="flex h-16 shrink-0 items-center justify-between gap-4 border-b px-4">
      <div className="flex min-w-0 items-center gap-3">
        <AutoSaveStatus projectId={projectId} />
        <ProjectTitle title={name} onChange={rename} />
        <div className="hidden gap-1 md:flex">
          <ToolButton
            size="chevron"
            label={t("Undo")}
            icon="lumora_common_system_arrow_undo"
            disabled={past.length === 0}
            onClick={undo}
          />
          <ToolButton
            size="chevron"
            label={t("Redo")}
            icon="lumora_common_system_arrow_restore"
            disabled={future.length === 0}
            onClick={redo}
          />
        </div>
      </div>
      <ExportButton />
    </header>
  );
}
