import { atom } from "jotai";
import { atomWithImmer } from "jotai-immer";
import type { MediaInfo } from "#app/contract";

interface ProjectInfo {
  name: string;
  cover_url?: string;
  mediaInfo?: MediaInfo;
}

/** Name, cover and film of the open project. */
export const projectInfoAtom = atomWithImmer<ProjectInfo>({ name: "" });

export interface ProjectMeta extends Partial<MediaInfo> {
  project_id: string;
  /** Address of the film. */
  file_url: string;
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
