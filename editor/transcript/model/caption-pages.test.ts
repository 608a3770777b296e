import { expect, test } from "vitest";
import { trackModel2Draft } from "../../model/draft-conversion.ts";
import { type TrackModel, withTransform } from "../../model/track-model.ts";
import { preprocessProjectData } from "../../page/prepare-project.ts";
import { newProject } from "../../testing/fake-service.ts";
import { sampleModel, sampleTranscript } from "../../testing/sample-project.ts";
import { storedDraft } from "../../testing/stored-texts.ts";
import { layOutPages } from "./caption-pages.ts";

const fourWords = (text: string) => text.match(/(\S+ ?){1,4}/g) ?? [text];

const captionsOf = ({ subtitle: [captions] }: TrackModel) =>
  captions.map(({ base }) => {
    const { startTime, endTime } = base.base.displayRange;
    const { positionY } = base.propertyKeyFrames[0].assetTransform;
    return [base.compInfo.layerInfos[0].textInfo.text, startTime, endTime, positionY];
  });

test.each([
  {
    name: "the first line of a page stays while the second is spoken, but not over a long silence",
    said: ["so we went down to the river", "nobody was there 3000", "at all"],
    shown: [
      ["so we went down", 0, 3.4, 80],
      ["to the river", 2, 3.4, 88],
      ["nobody was there", 3.5, 4.9, 80],
      ["at all", 8, 8.9, 88],
    ],
  },
  {
    name: "one odd line doesn't tear the sentences and captions that follow",
    said: ["hello.", "Today we went", "down to the river.", "Then it", "began to rain that day."],
    shown: [
      ["hello.", 0, 0.4, 80],
      ["Today we went", 0.5, 3.9, 80],
      ["down to the river.", 2, 3.9, 88],
      ["Then it", 4, 4.9, 80],
      ["began to rain that", 5, 7.4, 80],
      ["day.", 7, 7.4, 88],
    ],
  },
])("$name", ({ said, shown }) => {
  const segments = sampleTranscript(...said);
  const draft = sampleModel(segments);
  draft.subtitle = draft.subtitle.map((track) =>
    track.map((caption, index) => withTransform(caption, { positionY: 80 + 8 * (index % 2) })),
  );
  const film = layOutPages({ draft, transcript: segments }, fourWords);
  expect(captionsOf(film)).toEqual(shown);

  // The editor has a caption for each segment again.
  const transcription = { version: 1, model_type: "test", segments };
  const bm_draft = storedDraft(trackModel2Draft(film, { num: 16, den: 9 }));
  const { model } = preprocessProjectData(newProject("1", { transcription, bm_draft }));
  expect(captionsOf(model.draft)).toEqual(captionsOf(draft));
});
