import { reporter } from "#app";
import type { AiToolsResources } from "#app/contract";
import type { SourceText } from "#i18n";
import type { AssetItemType } from "../assets/items/asset-item.ts";
import background from "./pictures/ai-background.svg";
import image from "./pictures/ai-image-generation.svg";
import matting from "./pictures/remove-background.svg";
import tryOn from "./pictures/virtual-try-on.svg";

export interface AiTool {
  /** The last part of the page's path. */
  id: string;
  title: SourceText;
  imageUrl: string;
  /** Where the service's answer holds the samples. */
  sampleKey: Exclude<keyof AiToolsResources, "bg_for_replace">;
  /** What the asset library calls its results. */
  itemType: AssetItemType;
  /** Called when the tool is chosen on the home page, and in the menu of the tools. */
  reportCard: () => void;
  reportMenu: () => void;
  reportDownload: () => void;
}

/** In the order of the menu. */
export const AI_TOOL_TABLE = [
  {
    id: "virtual-try-on",
    title: "Virtual Try-on",
    imageUrl: tryOn,
    sampleKey: "sample_try_on",
    itemType: "AI_TOOLS_VIRTUAL_TRY_ON",
    reportCard: reporter.onVirtualTryOnCardClick,
    reportMenu: reporter.onVirtualTryOnMenuClick,
    reportDownload: reporter.onVirtualTryOnDownloadClick,
  },
  {
    id: "ai-background",
    title: "AI Background",
    imageUrl: background,
    sampleKey: "sample_replace_bg",
    itemType: "AI_TOOLS_REPLACE_BACKGROUND",
    reportCard: reporter.onAiBackgroundCardClick,
    reportMenu: reporter.onAiBackgroundMenuClick,
    reportDownload: reporter.onAiBackgroundDownloadClick,
  },
  {
    id: "remove-background",
    title: "Remove Background",
    imageUrl: matting,
    sampleKey: "sample_image_matting",
    itemType: "AI_TOOLS_IMAGE_MATTING",
    reportCard: reporter.onRemoveBackgroundCardClick,
    reportMenu: reporter.onRemoveBackgroundMenuClick,
    reportDownload: reporter.onRemoveBackgroundDownloadClick,
  },
  {
    id: "ai-image-generation",
    title: "AI Image Generation",
    imageUrl: image,
    sampleKey: "flux2_ai_image",
    itemType: "AI_TOOLS_AI_IMAGE",
    reportCard: reporter.onAiImageGenerationCardClick,
    reportMenu: reporter.onAiImageGenerationMenuClick,
    reportDownload: reporter.onAiImageGenerationDownloadClick,
  },
] as const satisfies readonly AiTool[];

export type ToolId = (typeof AI_TOOL_TABLE)[number]["id"];
