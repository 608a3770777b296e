import type { TaskProgress, TaskStatus } from "./tasks.ts";

/** Pictures are named by their object-storage keys, ratios are texts such as "16:9". */
export interface TryOnParameters {
  product_image: string;
  model_image?: string | null;
  model_prompt?: string;
  product_ratio?: string;
  /** Where the model wears the product; white on black. */
  mask_image?: string | null;
}

export interface BackgroundParameters {
  product_image: string;
  background_image: string;
  product_ratio: string;
}

export interface ImageParameters {
  prompt: string;
  image1?: string;
  image2?: string;
  image3?: string;
  image4?: string;
  image5?: string;
  product_ratio: string;
  batch_cnt: "1" | "2" | "3" | "4";
}

export type AiToolsTaskRequest = {
  /** Of a sample, for virtual try-on. */
  example_id?: string;
  /** The `business_id` of an uploaded picture; empty or absent without one. */
  project_id?: string;
  title: string;
} & (
  | { lumora_tool_type: "jewelry_model" | "bag_model"; params: TryOnParameters }
  | { lumora_tool_type: "replace_background"; params: BackgroundParameters }
  | { lumora_tool_type: "image_matting"; params: { image: string } }
  | { lumora_tool_type: "flux2_ai_image"; params: ImageParameters }
);

export interface ResultImage {
  image_url_small: string;
  image_url_medium: string;
  image_url_big: string;
}

export interface AiToolsTaskProgress extends TaskProgress<TaskStatus> {
  /** File extension of the results. */
  format?: string;
  /** Once complete. */
  resource?: { resource_items: ResultImage[] };
}

interface ToolSample {
  id: string;
  result_url: string;
}

export interface TryOnSample extends ToolSample {
  type: string;
  product_image: string;
  product_url: string;
  product_ratio?: string;
  model_image?: string;
  model_url?: string;
  model_prompt?: string;
  mask_image?: string;
}

export interface BackgroundSample extends ToolSample {
  product_image: string;
  product_url: string;
  product_ratio?: string;
  background_image_id?: string;
  background_image?: string;
  background_url?: string;
}

export interface MattingSample extends ToolSample {
  image: string;
  image_url: string;
}

export interface ImageSample extends ToolSample {
  /** A key of the text catalogue. */
  prompt?: string;
  product_ratio?: string;
  images?: { url: string; key: string }[];
}

export interface AiToolsResources {
  /** `category` and `name` are keys of the text catalogue. */
  bg_for_replace: {
    category: string;
    items: { id: string; key: string; name: string; url: string }[];
  }[];
  sample_try_on: TryOnSample[];
  sample_replace_bg: BackgroundSample[];
  sample_image_matting: MattingSample[];
  flux2_ai_image: ImageSample[];
}
