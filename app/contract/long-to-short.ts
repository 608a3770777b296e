import type { JobStatus, TaskProgress } from "./tasks.ts";

/** What becomes of the long video; also the kind of its entry in the asset library. */
export const LongToShortType = {
  STORYLINE_REFINEMENT: 1001,
  RAW_CLIPS_EXTRACTION: 1002,
  NO_CLIPPING: 1003,
} as const;
export type LongToShortType = (typeof LongToShortType)[keyof typeof LongToShortType];

export interface LongToShortResources {
  scenes: { id: string; name: string }[];
  story_line_styles: { id: string; name: string; struct: string }[];
  raw_clip_options: { id: string; key: string }[];
  /** Sample videos by language code. */
  examples: Record<string, LongToShortExample[]>;
}

export interface LongToShortExample {
  id: string;
  url: string;
  title?: string;
  file_bs_key: string;
  scene_id?: string;
}

interface LongVideoRequest {
  title: string;
  file_bs_key: string;
  /** Of a sample video; any other has a `file_id`. */
  example_id?: string;
  file_id?: string;
  /** In seconds. */
  clip_begin?: number;
  clip_end?: number;
  scene_id?: string;
}

interface ClippingOptions {
  /** Without it, sentences with prices are left out. */
  keep_price_info?: boolean;
  /** "original", "16:9" or "9:16". */
  aspect_ratio: string | null;
}

export type LongToShortRequest =
  | (LongVideoRequest & { type: typeof LongToShortType.NO_CLIPPING })
  | (LongVideoRequest &
      ClippingOptions & {
        type: typeof LongToShortType.STORYLINE_REFINEMENT;
        story_line_id?: string;
        story_line_custom?: string;
      })
  | (LongVideoRequest &
      ClippingOptions & {
        type: typeof LongToShortType.RAW_CLIPS_EXTRACTION;
        raw_clip_option_ids: string[];
        raw_clip_option_custom?: string;
        /** In seconds. */
        clip_length_min?: number;
        clip_length_max?: number;
      });

export interface ClipResult {
  /** The stored file. */
  key: string;
  url: string;
  title: string;
  format?: string;
  /** In seconds. */
  duration: number;
  width: number;
  height: number;
  size: number;
  cover_url?: string;
  description?: string;
  /** The parts of the long video that it shows, in seconds. */
  draft_segments?: { start: number; end: number }[];
}

/** A job that the library doesn't hold any more has failed. */
export type LongToShortStatusAnswer =
  | TaskProgress<Exclude<JobStatus, "COMPLETED"> | "ERROR">
  | (TaskProgress<"COMPLETED"> & { type: LongToShortType; clip_results?: ClipResult[] });
