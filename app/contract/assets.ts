import type { ResultImage } from "./ai-tools.ts";
import type { TextToVideoRequest } from "./campaigns.ts";
import type { ClipResult } from "./long-to-short.ts";
import type { ScriptVideoResult } from "./scripts.ts";

/**
 * Kinds of the asset library's entries. Results of the service's own video pipeline have codes up
 * to 2000 and can be downloaded directly. The AI tools' pictures follow, and from 2101 on their films.
 */
export const ProjectQueryAllItemType = {
  PROJECT_DRAFT: 1,
  PROJECT_EXPORT: 2,
  // 1001 to 1003 are the long-to-short modes.
  SCRIPT_TO_VIDEO: 1100,
  AI_TOOLS_MORWEN_IMAGE: 2001,
  AI_TOOLS_AI_TEXT_IMAGE: 2002,
  AI_TOOLS_AI_IMAGE_IMAGE: 2003,
  AI_TOOLS_VIRTUAL_TRY_ON: 2004,
  AI_TOOLS_REPLACE_BACKGROUND: 2005,
  AI_TOOLS_IMAGE_MATTING: 2006,
  AI_TOOLS_MORWEN_VIDEO: 2101,
  AI_TOOLS_AI_VIDEO: 2102,
} as const;

export type AssetQuery = {
  /** A tab of the library: "ALL" when absent. "VIDEO" holds exports, clips and films of scripts. */
  query_type?: "ALL" | "DRAFT" | "VIDEO" | "AI_TOOLS";
  /** A kind within the tab "AI_TOOLS": its pictures, or its films. */
  item_type?: "AI_TOOLS_DESIGN_AI" | "AI_TOOLS_VIDEO";
  /** "NEWEST" when absent. */
  order_type?: "NEWEST" | "OLDEST";
  skip: number;
  limit: number;
};

export interface AssetRecord {
  /** Tells the entry from every other. */
  task_id: string;
  project_id?: string;
  /** A code of `ProjectQueryAllItemType` or `LongToShortType`. */
  type: number;
  /** Without its extension. */
  name: string;
  format?: string;
  status: string;
  error_code?: number;
  /** Above 0: content review refused it. */
  risk_result?: number;
  /** Milliseconds since 1970. */
  time: number;
  cover_url?: string;
  url?: string;
  /** In seconds. */
  duration?: number;
  extra?: {
    design_ai_result?: { design_ai_resource_items: ResultImage[] };
    long2short_results?: ClipResult[];
    script_video_results?: ScriptVideoResult[];
    /** The campaign that a video was made for. */
    source?: TextToVideoRequest["source"];
  };
}

export interface AssetPage {
  items: AssetRecord[];
}
