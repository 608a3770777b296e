/** Places a project in the editor's shared state, and empties that again. */

import type { ProjectRecord } from "#app/contract";
import { store } from "#app/store";
import { dropFilmAhead, readFilmAhead } from "#editor-kernel";
import { inFirstStyle } from "../caption-style/caption-edits.ts";
import { EmptyModel } from "../model/track-model.ts";
import { noteOpenedEdit } from "../saving/save-project.ts";
import { dropUnsentEdit, unsentChanges } from "../saving/unsent-changes.ts";
import { customPresetsAtom, stylePresetsAtom } from "../state/caption-style.ts";
import { hiddenClipAtom } from "../state/hidden-clip.ts";
import {
  editInOneStep,
  initHistory,
  initTranscriptHistory,
  recordHistory,
} from "../state/history.ts";
import { mediaOverviewAtom, modelAtom, selectedClipsAtom } from "../state/model.ts";
import {
  assetAndVolumeRecordAtom,
  currentTimeAtom,
  hasPictureAtom,
  playerStatusAtom,
} from "../state/playback.ts";
import { previewAddress, projectInfoAtom, projectMetaAtom } from "../state/project.ts";
import { clearTranscriptStatesAtom, transcriptAtom } from "../state/transcript.ts";
import { preprocessProjectData } from "./prepare-project.ts";

/** Throws when the saved edit can't be read; the state is as before then. */
export function openProject(record: ProjectRecord): void {
  const { model, meta, transcript } = preprocessProjectData(record, inFirstStyle);
  const first = model.draft.main[0]?.[0];
  if (first?.type === "video") readFilmAhead(previewAddress(first.path, meta));
  const { project_name: name, cover_url, media_info: mediaInfo } = record;
  store.set(projectInfoAtom, { name, cover_url, mediaInfo });
  store.set(modelAtom, model);
  store.set(transcriptAtom, transcript);
  // Last: from here on the page holds this project, and saves it.
  store.set(projectMetaAtom, meta);
  initHistory();
  initTranscriptHistory();
  noteOpenedEdit(record);
}

/**
 * Shows the edit that another window has stored in the place of the one that is open. It is a step of the
 * history: an Undo brings back what was made here. Throws when it can't be read; nothing has changed then.
 */
export function replaceEdit(record: ProjectRecord): void {
  const { model, meta, transcript } = preprocessProjectData(record, inFirstStyle);
  const overview = store.get(mediaOverviewAtom);
  const main = model.draft.main.map((track) => track.map((clip) => ({ ...clip, ...overview })));
  // What is still to be recorded is the last step before.
  recordHistory();
  editInOneStep((_get, set) => {
    set(selectedClipsAtom, []);
    set(modelAtom, { ...model, draft: { ...model.draft, main } });
    set(mediaOverviewAtom, overview);
    set(transcriptAtom, transcript);
    set(projectMetaAtom, ({ risk_result }) => ({ ...meta, risk_result }));
  });
  dropUnsentEdit(meta.project_id);
  noteOpenedEdit(record);
  store.set(projectInfoAtom, (info) => {
    info.name = unsentChanges(meta.project_id)?.project_name ?? record.project_name;
  });
}

/** Nothing of the project stays: in memory, or in the next one. The history empties itself. */
export function cleanupEditorPage(): void {
  dropFilmAhead();
  store.set(projectMetaAtom, { project_id: "", file_url: "", version: 0, model_type: "" });
  store.set(projectInfoAtom, { name: "" });
  store.set(modelAtom, {
    draft: EmptyModel,
    aspectRatio: { num: 16, den: 9 },
    maximumWords: 32,
  });
  store.set(transcriptAtom, []);
  store.set(clearTranscriptStatesAtom);
  store.set(selectedClipsAtom, []);
  store.set(hiddenClipAtom, null);
  store.set(assetAndVolumeRecordAtom, {});
  store.set(currentTimeAtom, 0);
  store.set(hasPictureAtom, false);
  store.set(playerStatusAtom, "paused");
  // The next project may be somebody else's, who has styles of their own.
  store.set(stylePresetsAtom, []);
  store.set(customPresetsAtom, []);
}
