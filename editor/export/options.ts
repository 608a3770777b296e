/** What the export form offers. */

import type { ExportParameters } from "#app/contract";
import type { SourceText } from "#i18n";

export interface Option<Value extends string> {
  value: Value;
  /** A name that is the same in all languages. */
  name?: string;
  label?: SourceText;
  note?: SourceText;
}

/** A select can't offer an empty value, so a blank stands for no subtitle file. */
export const subtitleFormats: Option<" " | Exclude<ExportParameters["subtitle_format"], "">>[] = [
  { value: " ", label: "Don't export" },
  { value: "SRT", label: "Export as srt" },
  { value: "ASS", label: "Export as ass" },
  { value: "XML", label: "Export as xml" },
  { value: "WebVTT", label: "Export as WebVTT" },
];

export const resolutions: Option<ExportParameters["resolution"]>[] = [
  { value: "480P", name: "480P" },
  { value: "720P", name: "720P" },
  { value: "1080P", name: "1080P" },
];

export const videoFormats: Option<ExportParameters["format"]>[] = [
  { value: "mp4", name: "MP4" },
  { value: "mov", name: "MOV" },
];

export const videoCodecs: Option<ExportParameters["vcodec"]>[] = [
  {
    value: "h264",
    name: "H.264",
    note: "Faster processing & broader playback compatibility",
  },
  { value: "h265", name: "HEVC", note: "Higher compression for smaller file sizes" },
];

/** "Original" is the film's own. */
export const frameRates: Option<"Original" | "60" | "30" | "25" | "24">[] = [
  { value: "Original", label: "Original" },
  { value: "60", name: "60FPS" },
  { value: "30", name: "30FPS" },
  { value: "25", name: "25FPS" },
  { value: "24", name: "24FPS" },
];
