import type { SubtitleFileRequest } from "#app/contract";
import type { BMVideoProjectModel, Size } from "#draft";
import { writeAss } from "./ass.ts";
import { type Caption, captionsOf, joinPages } from "./captions.ts";

export type SubtitleFormat = SubtitleFileRequest["subtitle_format"];

interface Writer {
  extension: string;
  /** @param ratio of the film's sides */
  write: (captions: Caption[], ratio: Size) => string;
}

/** What the user typed is text everywhere, also where it looks like the marks of a format. */
const writers: Record<SubtitleFormat, Writer> = {
  srt: { extension: "srt", write: writeSrt },
  ass: { extension: "ass", write: writeAss },
  xml: { extension: "xml", write: writeTtml },
  webvtt: { extension: "vtt", write: writeWebVtt },
};

/** The captions of a draft as a file; nothing without any. */
export function writeSubtitles(draft: BMVideoProjectModel, ratio: Size, format: SubtitleFormat) {
  const captions = captionsOf(draft);
  if (captions.length === 0) return undefined;
  const { extension, write } = writers[format];
  return { fileName: `subtitles.${extension}`, bytes: Buffer.from(write(captions, ratio)) };
}

function writeSrt(captions: Caption[]): string {
  return joinPages(captions)
    .map(({ start, end, text }, index) => {
      // The format can't escape, so an invisible character parts what players take for a mark.
      const plain = text.replace(/<(?=[a-z/])|\{(?=\\)/gi, "$&\u2060");
      return `${index + 1}\n${clock(start, ",")} --> ${clock(end, ",")}\n${plain}\n`;
    })
    .join("\n");
}

function writeWebVtt(captions: Caption[]): string {
  const cues = joinPages(captions).map(
    ({ start, end, text }) => `${clock(start)} --> ${clock(end)}\n${escapeText(text)}\n`,
  );
  return ["WEBVTT\n", ...cues].join("\n");
}

/** Timed Text Markup Language, which editing programs read. */
function writeTtml(captions: Caption[]): string {
  const paragraphs = joinPages(captions).map(({ start, end, text }) => {
    const lines = text.split("\n").map(escapeText).join("<br/>");
    return `      <p begin="${clock(start)}" end="${clock(end)}">${lines}</p>`;
  });
  return `<?xml version="1.0" encoding="UTF-8"?>
<tt xmlns="http://www.w3.org/ns/ttml" xml:lang="">
  <body>
    <div>
${paragraphs.join("\n")}
    </div>
  </body>
</tt>
`;
}

/** Quotes stay as they are: some players show their names. */
function escapeText(text: string): string {
  return text.replaceAll("&", "&amp;").replaceAll("<", "&lt;").replaceAll(">", "&gt;");
}

function clock(seconds: number, point = "."): string {
  const milliseconds = Math.round(seconds * 1000);
  const part = (length: number, size: number, digits = 2) =>
    String(Math.floor(milliseconds / length) % size).padStart(digits, "0");
  const hours = String(Math.floor(milliseconds / 3_600_000)).padStart(2, "0");
  return `${hours}:${part(60_000, 60)}:${part(1000, 60)}${point}${part(1, 1000, 3)}`;
}
