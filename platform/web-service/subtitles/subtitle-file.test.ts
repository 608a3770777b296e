import { expect, test } from "vitest";
import { type BMVideoProjectModel, SourceType, type TextInfoModel } from "#draft";
import { writeSubtitles } from "./subtitle-file.ts";

function caption(text: string, startTime: number, endTime: number, look: TextInfoModel = {}) {
  return {
    sourceType: SourceType.SOURCE_AI_GENERATE_TEXT,
    base: {
      base: { id: startTime + 1, displayRange: { startTime, endTime } },
      compInfo: { layerInfos: [{ textInfo: { ...look, text } }] },
      propertyKeyFrames: [{ assetTransform: { positionY: 90, scaleX: 10, scaleY: 10 } }],
    },
  };
}

const look = { textColor: 0xffcc00, textColorAlpha: 80, thickness: true, fontId: "bebas-neue" };
const outline = [{ color: 0x102030, width: 10 }];
const draft: BMVideoProjectModel = {
  compTextAssets: [
    caption("Don't <i>stop</i> --> {\\b1}now", 3599.9996, 3601, { ...look, stroke: outline }),
    caption("One\n\nاثنان & 三", 0.25, 1.5, { ...look, stroke: outline }),
    // Neither an empty caption nor a free text is a subtitle.
    caption(" \n ", 2, 3),
    { ...caption("Title", 4, 5), sourceType: SourceType.SOURCE_HAND },
  ],
};
const write = (format: "srt" | "ass" | "xml" | "webvtt") =>
  writeSubtitles(draft, { width: 9, height: 16 }, format)?.bytes.toString();

test("captions keep their order, times and every character in each format", () => {
  expect(write("srt")).toBe(
    "1\n00:00:00,250 --> 00:00:01,500\nOne\nاثنان & 三\n\n" +
      "2\n01:00:00,000 --> 01:00:01,000\nDon't <\u2060i>stop<\u2060/i> --> {\u2060\\b1}now\n",
  );
  expect(write("webvtt")).toContain(
    "01:00:00.000 --> 01:00:01.000\nDon't &lt;i&gt;stop&lt;/i&gt; --&gt; {\\b1}now\n",
  );
  expect(write("xml")).toContain(
    '<p begin="00:00:00.250" end="00:00:01.500">One<br/>اثنان &amp; 三</p>',
  );
  expect(writeSubtitles({}, { width: 1, height: 1 }, "srt")).toBeUndefined();
});

test("two lines of a page are one subtitle, and lie where they are in ASS", () => {
  const page: BMVideoProjectModel = {
    compTextAssets: [caption("One", 0, 3.5), caption("two", 1.5, 3.5), caption("Three", 3.5, 4)],
  };
  const write = (format: "srt" | "ass") =>
    writeSubtitles(page, { width: 16, height: 9 }, format)?.bytes.toString();
  expect(write("srt")).toBe(
    "1\n00:00:00,000 --> 00:00:03,500\nOne\ntwo\n\n2\n00:00:03,500 --> 00:00:04,000\nThree\n",
  );
  expect(write("ass")?.match(/\d:\d\d:\d\d\.\d\d,\d:\d\d:\d\d\.\d\d/g)).toEqual([
    "0:00:00.00,0:00:03.50",
    "0:00:01.50,0:00:03.50",
    "0:00:03.50,0:00:04.00",
  ]);
});

test("ASS has the look and place of the captions", () => {
  const lines = write("ass")?.split("\n") ?? [];
  expect(lines).toContain("PlayResX: 1080");
  expect(lines).toContain("PlayResY: 1920");
  expect(lines.filter((line) => line.startsWith("Style:"))).toEqual([
    "Style: Caption 1,Bebas Neue,140,&H3300CCFF,&H00302010,-1,0,1,2.0,0,5,54,54,0",
  ]);
  expect(lines.filter((line) => line.startsWith("Dialogue:"))).toEqual([
    "Dialogue: 0,0:00:00.25,0:00:01.50,Caption 1,,0,0,0,,{\\pos(540,1728)}One\\Nاثنان & 三",
    "Dialogue: 0,1:00:00.00,1:00:01.00,Caption 1,,0,0,0,,{\\pos(540,1728)}Don't <i>stop</i> --> \\{\\\u2060b1}now",
  ]);
});
