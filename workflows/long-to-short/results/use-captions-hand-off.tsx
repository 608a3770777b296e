/*
 * Takes a finished clip through making a project, starting its captions job and following that job
 * until the editor opens. One piece of state, the current hand-off, drives this: it is set on the
 * click, gains a project id once the job has been started, and is dropped on finish, on failure or
 * when the dialog is closed. While the id is missing the clip counts as loading; once it is there,
 * the dialog shows the progress.
 */
import { useSetAtom } from "jotai";
import { type ReactNode, useState } from "react";
import {
  createAiCaptionsTask,
  createProjectByKey,
  MaxVideoFileDuration,
  needRefreshListAtom,
  reporter,
  toast,
  useOpenPage,
} from "#app";
import type { ClipResult } from "#app/contract";
import { useTranslation } from "#i18n";
import { Dialog, DialogContent, DialogTitle } from "#ui";
import type { CaptionFileInfo } from "../../captions/file-info.ts";
import { ProcessingView } from "../../captions/processing-view.tsx";
import { getVideoFrameCover } from "../../preview/frame-covers.ts";
import { fileNameOf } from "../../wizard/results/file-name.ts";

interface HandOff {
  clip: ClipResult;
  fileInfo: CaptionFileInfo;
  /** Once it is made. */
  projectId?: string;
}

interface CaptionsHandOff {
  /** The clip that is being prepared. One at a time. */
  editLoadingResult: ClipResult | undefined;
  /** Makes a project of the clip and captions it; the editor opens in a new window. */
  onEdit: (clip: ClipResult) => void;
  /** Follows the captions job; to be placed anywhere in the page. */
  dialog: ReactNode;
}

/** Leads from a finished clip to captions and the editor. */
export function useCaptionsHandOff(): CaptionsHandOff {
  const { t } = useTranslation();
  const [handOff, setHandOff] = useState<HandOff>();
  const openPage = useOpenPage();
  const refreshList = useSetAtom(needRefreshListAtom);
  // Answers can come late, when the dialog is closed or another clip has been taken up. The update
  // goes through only while the same clip object is current, and a result of undefined ends the
  // hand-off.
  const change = (clip: ClipResult, next: (last: HandOff) => HandOff | undefined) =>
    setHandOff((last) => (last?.clip === clip ? next(last) : last));

  const onEdit = async (clip: ClipResult) => {
    if (handOff) return;
    reporter.onSmartClipAiCaption();
    // A clip of exactly the maximum length still passes.
    if (clip.duration > MaxVideoFileDuration) {
      toast.error(t("Supports videos up to 30 minutes"));
      return;
    }
    setHandOff({ clip, fileInfo: fileInfoOf(clip) });
    // Not awaited, so that the project needn't wait for the picture. A capture that fails resolves
    // as well, which is why there is no catch.
    void getVideoFrameCover(clip.url).then((thumbnail_url) =>
      change(clip, (last) => ({ ...last, fileInfo: { ...last.fileInfo, thumbnail_url } })),
    );
    try {
      const { key, title } = clip;
      const { project_id: projectId } = await createProjectByKey({ key, title });
      await createAiCaptionsTask({ project_id: projectId });
      // The library lists the project, and may be back in view by now.
      refreshList((count) => count + 1);
      // The id is stored only after the job was started: it opens the dialog, and ProcessingView
      // gets it as its task id.
      change(clip, (last) => ({ ...last, projectId }));
    } catch (error) {
      console.error("Failed to create project or AI captions task.", error);
      toast.error(t("Failed to edit!"));
      change(clip, () => undefined);
    }
  };

  const finish = (projectId: string) => {
    openPage(`/editor/${projectId}`);
    setHandOff(undefined);
  };

  const { clip, fileInfo, projectId } = handOff ?? {};
  return {
    editLoadingResult: projectId ? undefined : clip,
    onEdit: (clip) => void onEdit(clip),
    dialog: fileInfo && projectId && (
      <Dialog open onOpenChange={() => setHandOff(undefined)}>
        <DialogContent
          aria-describedby={undefined}
          className="min-h-80 w-1/3 min-w-96 max-w-none"
          onPointerDownOutside={(event) => event.preventDefault()}
        >
          <DialogTitle>{t("AI Captions")}</DialogTitle>
          <ProcessingView
            taskId={projectId}
            fileInfo={fileInfo}
            onFinished={() => finish(projectId)}
          />
        </DialogContent>
      </Dialog>
    ),
  };
}

/**
 * Built from the clip alone, before there is a project; onEdit adds the thumbnail when it arrives.
 */
const fileInfoOf = (clip: ClipResult): CaptionFileInfo => ({
  project_id: "",
  file_name: fileNameOf(clip),
  file_path: clip.key,
  url: clip.url,
  width: clip.width,
  height: clip.height,
  duration: clip.duration,
  size: clip.size,
});
