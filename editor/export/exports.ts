/** The exports that this page has started. Each has a card that tells how it is. */

import { atom } from "jotai";
import { downloadFile, exportProjectSSE, reporter, toast } from "#app";
import { type ExportParameters, type ExportTaskMessage, TaskStatus } from "#app/contract";
import { store } from "#app/store";
import { saveEditorProject } from "../saving/save-project.ts";
import { projectInfoAtom, projectMetaAtom } from "../state/project.ts";
import { exportProgress } from "./export-progress.ts";
import { exportToast } from "./export-toast.tsx";

interface RunningExport {
  fileName: string;
  /** Address of a picture. */
  thumbnail?: string;
  /** In percent. */
  progress: number;
  /** False once the user has closed its card. */
  isVisible: boolean;
}

/** By task. */
const runningAtom = atom<ReadonlyMap<string, RunningExport>>(new Map());
export const exportCountAtom = atom((get) => get(runningAtom).size);

/** Ids of all cards, those of ended exports too. */
const cards = new Set<string>();

interface ExportEvents {
  /** The service no longer tells about the export. */
  onLost: () => void;
  /** The subtitles that were asked for couldn't be downloaded. */
  onSubtitlesMissing: () => void;
}

/**
 * Saves the project and has the service export it. Resolves when the export is under way. From then on it
 * goes on whatever happens here.
 */
export async function startExport(
  projectId: string,
  parameters: ExportParameters,
  { onLost, onSubtitlesMissing }: ExportEvents,
): Promise<void> {
  reporter.onEditorExport(parameters);
  await saveEditorProject(projectId);

  await new Promise<void>((resolve, reject) => {
    let task: string | undefined;
    let hasSubtitles = false;
    const receive = (message: ExportTaskMessage) => {
      if (task === undefined) {
        task = message.task_id;
        // The user may have left meanwhile.
        if (store.get(projectMetaAtom).project_id === projectId) begin(message);
        resolve();
      } else {
        follow(message);
      }
      if (message.subtitle_url && !hasSubtitles) {
        hasSubtitles = true;
        const ending = parameters.subtitle_format.toLowerCase();
        downloadFile(message.subtitle_url, `${message.file_name}.${ending}`).catch((error) => {
          console.error("The subtitles weren't downloaded:", error);
          onSubtitlesMissing();
        });
      }
    };
    const fail = (error: unknown) => {
      console.error("The service no longer tells about the export:", error);
      reject(error);
      if (task === undefined || !store.get(runningAtom).has(task)) return;
      toast.dismiss(task);
      setRunning(task, undefined);
      onLost();
    };
    void exportProjectSSE(projectId, ({ data }) => receive(data), fail, parameters);
  });
}

function begin(message: ExportTaskMessage): void {
  const { file_name, format, task_id } = message;
  const { cover_url: thumbnail } = store.get(projectInfoAtom);
  const fileName = `${file_name}.${format}`;
  setRunning(task_id, { fileName, thumbnail, progress: 0, isVisible: true });
  cards.add(task_id);
  if (isEnded(message)) follow(message);
  else showRunning(task_id);
}

function isEnded({ status }: ExportTaskMessage): boolean {
  return status === TaskStatus.ERROR || status === TaskStatus.COMPLETE;
}

/** Nothing happens for an export that the page no longer knows. */
function follow(message: ExportTaskMessage): void {
  const { status, task_id: id, cover_url, output_url: url } = message;
  const running = store.get(runningAtom).get(id);
  if (!running) return;
  if (!isEnded(message)) {
    setRunning(id, { ...running, progress: exportProgress(message) });
    if (running.isVisible) showRunning(id);
    return;
  }
  setRunning(id, undefined);
  const { fileName, thumbnail } = running;
  if (status === TaskStatus.ERROR)
    exportToast({ id, status: "failed", fileName, thumbnail, errorCode: message.error_code });
  else exportToast({ id, status: "success", fileName, thumbnail: cover_url || thumbnail, url });
}

function showRunning(id: string): void {
  const running = store.get(runningAtom).get(id);
  if (!running) return;
  const { fileName, thumbnail, progress } = running;
  exportToast({ id, status: "processing", fileName, thumbnail, progress }, () => {
    const closed = store.get(runningAtom).get(id);
    if (closed) setRunning(id, { ...closed, isVisible: false });
  });
}

/** Brings back the cards that the user has closed. */
export function showAllRunning(): void {
  for (const [id, running] of store.get(runningAtom)) {
    setRunning(id, { ...running, isVisible: true });
    showRunning(id);
  }
}

/** The page goes away, and the cards with it. The exports go on. */
export function leaveExports(): void {
  store.set(runningAtom, new Map());
  for (const id of cards) toast.dismiss(id);
  cards.clear();
}

function setRunning(id: string, running: RunningExport | undefined): void {
  const next = new Map(store.get(runningAtom));
  if (running) next.set(id, running);
  else next.delete(id);
  store.set(runningAtom, next);
}
