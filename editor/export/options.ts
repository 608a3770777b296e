/** What the export form offers. Labels and notes are translated where they are shown. */

import type { ExportParameters } from "#app/contract";

export interface Option<Value extends string> {
  value: Value;
  label: string;
  note?: string;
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
  { value: "480P", label: "480P" },
  { value: "720P", label: "720P" },
  { value: "1080P", label: "1080P" },
];

export const videoFormats: Option<ExportParameters["format"]>[] = [
  { value: "mp4", label: "MP4" },
  { value: "mov", label: "MOV" },
];

export const videoCodecs: Option<ExportParameters["vcodec"]>[] = [
  {
    value: "h264",
    label: "H.264",
    note: "Faster processing & broader playback compatibility",
  },
  { value: "h265", label: "HEVC", note: "Higher compression for smaller file sizes" },
];

/** "Original" is the film's own. */
export const frameRates: Option<"Original" | "60" | "30" | "25" | "24">[] = [
  { value: "Original", label: "Original" },
  { value: "60", label: "60FPS" },
  { value: "30", label: "30FPS" },
  { value: "25", label: "25FPS" },
  { value: "24", label: "24FPS" },
];
