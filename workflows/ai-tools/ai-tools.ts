import { reporter } from "#app";
import type { AiToolsResources } from "#app/contract";
import background from "../home/pictures/ai-background.svg";
import image from "../home/pictures/ai-image-generation.svg";
import matting from "../home/pictures/remove-background.svg";
import tryOn from "../home/pictures/virtual-try-on.svg";

export type ToolId =
  "virtual-try-on" | "ai-background" | "remove-background" | "ai-image-generation";

export interface AiTool {
  /** The last part of the page's path. */
  id: ToolId;
  /** A source text of the catalogue. */
  title: string;
  imageUrl: string;
  /** Where the service's answer holds the samples. */
  sampleKey: Exclude<keyof AiToolsResources, "bg_for_replace">;
  reportMenu: () => void;
  reportDownload: () => void;
}

/** In the order of the menu. */
export const AI_TOOL_TABLE: readonly AiTool[] = [
  {
    id: "virtual-try-on",
    title: "Virtual Try-on",
    imageUrl: tryOn,
    sampleKey: "sample_try_on",
    reportMenu: reporter.onVirtualTryOnMenuClick,
    reportDownload: reporter.onVirtualTryOnDownloadClick,
  },
  {
    id: "ai-background",
    title: "AI Background",
    imageUrl: background,
    sampleKey: "sample_replace_bg",
    reportMenu: reporter.onAiBackgroundMenuClick,
    reportDownload: reporter.onAiBackgroundDownloadClick,
  },
  {
    id: "remove-background",
    title: "Remove Background",
    imageUrl: matting,
    sampleKey: "sample_image_matting",
    reportMenu: reporter.onRemoveBackgroundMenuClick,
    reportDownload: reporter.onRemoveBackgroundDownloadClick,
  },
  {
    id: "ai-image-generation",
    title: "AI Image Generation",
    imageUrl: image,
    sampleKey: "flux2_ai_image",
    reportMenu: reporter.onAiImageGenerationMenuClick,
    reportDownload: reporter.onAiImageGenerationDownloadClick,
  },
];
