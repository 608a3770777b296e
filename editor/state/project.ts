import { atom } from "jotai";
import { atomWithImmer } from "jotai-immer";
import type { MediaInfo } from "#app/contract";
import { store } from "#app/store";

interface ProjectInfo {
  name: string;
  cover_url?: string;
  mediaInfo?: MediaInfo;
}

/** Name, cover and film of the open project. */
export const projectInfoAtom = atomWithImmer<ProjectInfo>({ name: "" });

export interface ProjectMeta extends Partial<MediaInfo> {
  project_id: string;
  /** Where the preview reads the film. */
  file_url: string;
  /** Whether a lighter copy may still come, which will be there. */
  is_medium_pending?: boolean;
  /** Of the transcription. */
  version: number;
  model_type: string;
  /** Above 0: content review objects; odd: the film must not be shown. */
  risk_result?: number;
}

export const projectMetaAtom = atom<ProjectMeta>({
  project_id: "",
  file_url: "",
  version: 0,
  model_type: "",
});

/** Where the preview reads what a clip names: a lighter copy of the film may come while it is being edited. */
export function previewAddress(path: string, meta = store.get(projectMetaAtom)): string {
  return path === meta.url ? meta.file_url : path;
}
