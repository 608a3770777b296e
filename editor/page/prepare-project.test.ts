import { expect, test } from "vitest";
import { trackModel2Draft } from "../model/draft-conversion.ts";
import { newSoundClip } from "../model/new-clips.ts";
import { looksOf } from "../model/track-model.ts";
import { newProject } from "../testing/fake-service.ts";
import { sampleMaterial, sampleTranscript } from "../testing/sample-project.ts";
import { storedDraft } from "../testing/stored-texts.ts";
import { preprocessProjectData } from "./prepare-project.ts";

test("a film without an edit becomes one, as long as it is", () => {
  const { model, meta } = preprocessProjectData(newProject("1"));
  const [clip] = model.draft.main[0];
  expect(clip.path).toBe("https://host/storage/1.mp4");
  expect(clip.base.base.displayRange).toEqual({ startTime: 0, endTime: 10 });
  expect(model.aspectRatio).toEqual({ num: 16, den: 9 });
  expect(meta).toMatchObject({ project_id: "1", file_url: clip.path, width: 1920 });
});

test("what the service had under its old address is found under the present one", () => {
  const { model } = preprocessProjectData(newProject("1"));
  const material = sampleMaterial(2, "MATERIAL_TYPE_AUDIO");
  const sound = (url: string) => [newSoundClip({ ...material, previewHls: { url } }, 0)];
  const audio = [sound("https://host/stock/bell.mp3"), sound("https://elsewhere/bell.mp3")];
  // Also when the film has been cut whole, and comes back later.
  for (const main of [model.draft.main, [[]]]) {
    const saved = newProject("1", {
      bm_draft: storedDraft(trackModel2Draft({ ...model.draft, main, audio }, model.aspectRatio)),
      video_url: "http://localhost:7400/storage/1.mp4",
    });
    const { draft } = preprocessProjectData(saved).model;
    expect([looksOf(draft).film, ...draft.audio.flat()].map((clip) => clip?.path)).toEqual([
      "http://localhost:7400/storage/1.mp4",
      "http://localhost:7400/stock/bell.mp3",
      "https://elsewhere/bell.mp3",
    ]);
  }
});

test.each([
  ["so we went down", undefined, 32],
  ["我们 去 河边", undefined, 13],
  ["我们 去 河边", 0, 13],
  ["我们 去 河边", 20, 20],
])("captions of %s with %s words a line get %s", (line, max_words_length, expected) => {
  const segments = sampleTranscript(line);
  const transcription = { version: 1, model_type: "test", segments, max_words_length };
  const { model } = preprocessProjectData(newProject("1", { transcription }));
  expect(model.maximumWords).toBe(expected);
});
