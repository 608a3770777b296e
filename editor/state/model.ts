import { atom } from "jotai";
import { atomWithImmer } from "jotai-immer";
import type { AspectRatio } from "../model/aspect-ratio.ts";
import type { ClipId } from "../model/clip-id.ts";
import type { MediaOverview } from "../model/media-overview.ts";
import { EmptyModel, type TrackModel } from "../model/track-model.ts";

export interface EditorModel {
  draft: TrackModel;
  aspectRatio: AspectRatio;
  maximumWords: number;
}

/** Takes a whole value, or a recipe that changes the present one in place. */
export const draftAtom = atomWithImmer<TrackModel>(EmptyModel);

export const aspectRatioAtom = atom<AspectRatio>({ num: 16, den: 9 });

/** Most words of one caption line. */
export const maximumWordsAtom = atom(32);

/** The film's thumbnails and waveform, which its clips hold too, if there are any. */
export const mediaOverviewAtom = atom<MediaOverview>({});

/** The open project's edit; set once for each project that is opened. */
export const modelAtom = atom(
  (get): EditorModel => ({
    draft: get(draftAtom),
    aspectRatio: get(aspectRatioAtom),
    maximumWords: get(maximumWordsAtom),
  }),
  (_get, set, model: EditorModel) => {
    set(draftAtom, model.draft);
    set(aspectRatioAtom, model.aspectRatio);
    set(maximumWordsAtom, model.maximumWords);
    set(mediaOverviewAtom, {});
  },
);

/** No clip or one. */
export const selectedClipsAtom = atom<ClipId[]>([]);
