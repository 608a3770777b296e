export interface MediaInfo {
  url?: string;
  file_path?: string;
  thumbnail_url?: string;
  /** In pixels. */
  width: number;
  height: number;
  /** In bytes. */
  size?: number;
  /** In seconds. */
  duration?: number;
  frame_rate?: number;
}

/** Sheets of small pictures of the source video, evenly spaced in time. */
export interface ProjectSprite {
  urls: string[];
  /** Pictures in a row. */
  column: number;
  /** Size of one picture, in pixels. */
  unitWidth: number;
  unitHeight: number;
  /** Source time between two pictures, in milliseconds. */
  intervalTime: number;
}

export interface ProjectRecord {
  project_id: string;
  project_name: string;
  file_name?: string;
  cover_url?: string;
  /** Absent until the service has looked at the video. */
  media_info?: MediaInfo;
  video_url?: string;
  /** A lighter copy for editing. */
  medium_url?: string;
  /** Whether one may still come. */
  is_medium_pending?: boolean;
  /** Absent until made. */
  sprite?: ProjectSprite;
  /** Address of the waveform of the source's sound; absent until made. */
  waveform_url?: string;
  /** Above 0: content review objects; odd: the video must not be shown. */
  risk_result?: number;
  /** Names the stored edit: draft and transcription. Each save gives it a new name. */
  edit_id?: string;
  /** The saved draft: its encoded message as Base64. */
  bm_draft?: string;
  /** The recognised speech; absent until the captions task is done. */
  transcription?: ProjectTranscription;
}

export interface ProjectTranscription {
  version: number;
  model_type: string;
  segments: ProjectTranscriptSegment[];
  /** JSON text of the marks for inserted material. */
  brolls?: string;
  /** Most words of one caption. */
  max_words_length?: number;
}

/** Times are in milliseconds of the source video. */
export interface ProjectTranscriptSegment {
  begin_time: number;
  end_time: number;
  words: ProjectTranscriptWord[];
}

/** A deleted word stays in the transcript, so that it can be restored. */
export const WordState = { NORMAL: "NORMAL", DELETED: "DELETED" } as const;
export type WordState = (typeof WordState)[keyof typeof WordState];

/** A silence is a word without text. */
export const WordType = { WORD: "WORD", SILENCE: "SILENCE" } as const;
export type WordType = (typeof WordType)[keyof typeof WordType];

export interface ProjectTranscriptWord {
  begin_time: number;
  end_time: number;
  text: string;
  punctuation?: string;
  state?: WordState;
  word_type?: WordType;
}

export interface ProjectChanges {
  bm_draft?: string;
  project_name?: string;
  /** JSON text of a `ProjectTranscription` as Base64. */
  transcription?: string;
  /** The sender's name for this edit. */
  edit_id?: string;
  /**
   * The edits that the sender knows: the save is refused when the stored one is none of them. Left out, it
   * takes the place of any.
   */
  known_edits?: string[];
}

export interface ExportParameters {
  resolution: "480P" | "720P" | "1080P";
  quality: "high" | "standard" | "small";
  format: "mp4" | "mov";
  vcodec: "h264" | "h265";
  /** Empty for no subtitle file. */
  subtitle_format: "" | "SRT" | "ASS" | "XML" | "WebVTT";
  /** Empty to let the service choose. */
  frame_rate: string;
  export_name: string;
}

/** One message of a running export; `ERROR` and `COMPLETE` end it. */
export interface ExportTaskMessage {
  status: string;
  task_id: string;
  output_url?: string;
  cover_url?: string;
  /** Without its extension. */
  file_name: string;
  format: string;
  /** In milliseconds, as in `TaskProgress`. */
  eta_init: number;
  eta: number;
  /** Present once the subtitle file that was asked for is ready. */
  subtitle_url?: string;
  error_code?: number;
}

export interface SubtitleFileRequest {
  name: string;
  subtitle_format: "srt" | "ass" | "xml" | "webvtt";
}
