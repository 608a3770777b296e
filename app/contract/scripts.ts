import type { JobStatus, TaskProgress } from "./tasks.ts";

export interface ScriptConfigExample {
  subject: string;
  details: string;
  target_audience: string[];
  style_id: string;
  aspect_ratio: string;
  /** In seconds. */
  duration: number;
  language: string;
  use_intelligent_pack: boolean;
  assets: { key: string; url: string; type: string; name: string }[];
}

export interface ScriptStyle {
  id: string;
  /** A key of the text catalogue for a built-in style, as is `title_extra`. */
  title: string;
  title_extra?: string;
  /** Not empty: the account's own style. */
  custom_content?: string;
  writing_approach?: string;
  user_id?: string;
  hook?: string;
  structure?: string;
}

export interface ScriptRequest {
  /** The `business_id` of the first uploaded material; empty without one. */
  project_id: string;
  subject: string;
  details: string;
  language: string;
  /** "auto" or the id of a style. */
  style_id: string;
  /** Object-storage keys. */
  file_list: string[];
  target_audience: string;
  /** In whole seconds. */
  duration: number;
  script_cnt: number;
}

export interface GeneratedScript {
  script: string;
  title?: string;
  video_title: string;
  language_code: string;
  description: string;
  content_understand_id: string;
}

export interface ScriptItem {
  title: string;
  script: string;
  language_code: string;
  description: string;
  content_understand_id: string;
}

export interface ScriptToVideoRequest {
  project_id: string;
  aspect_ratio: string;
  use_intelligent_pack: boolean;
  /** Durations are in seconds, 0 for pictures. */
  files: { file_bs_key: string; duration: number }[];
  /** One video is made of each. */
  script_items: ScriptItem[];
}

export interface ScriptVideoResult {
  key: string;
  url: string;
  title: string;
  format: string;
  /** In seconds. */
  duration: number;
  cover_url?: string;
  description?: string;
}

export interface ScriptJobProgress extends TaskProgress<JobStatus> {
  /** Once completed. */
  script_results?: ScriptVideoResult[];
}
