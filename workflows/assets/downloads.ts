import { reporter } from "#app";
import { type AssetRecord, ProjectQueryAllItemType as RecordType } from "#app/contract";
import type { AssetEntry } from "./asset-entries.ts";
import { AssetItemType } from "./items/asset-item.ts";

/** The name under which a result is saved, which also heads its viewer. */
export const fileNameOf = ({ name, format }: AssetRecord): string =>
  format ? `${name}.${format}` : name;

/** Only films of the service's own pipeline are; see `downloadFile`. */
export const isDirectlyDownloaded = ({ type }: AssetRecord): boolean => type <= 2000;

/** Tells about the download of an AI tool's result. Other downloads are not counted. */
export function reportDownload({ item, origin }: AssetEntry, url: string): void {
  switch (item.type) {
    case AssetItemType.AI_TOOLS_AI_IMAGE:
      if (origin.type === RecordType.AI_TOOLS_MORWEN_IMAGE) {
        reporter.onEventClick("2025CHRISTMAS_DOWNLOAD", "CHRISTMAS_2025", { type: "image", url });
      } else {
        reporter.onAiImageGenerationDownloadClick();
      }
      return;
    case AssetItemType.AI_TOOLS_AI_VIDEO:
      reportCampaignVideo(origin, url);
      return;
    case AssetItemType.AI_TOOLS_VIRTUAL_TRY_ON:
      reporter.onVirtualTryOnDownloadClick();
      return;
    case AssetItemType.AI_TOOLS_REPLACE_BACKGROUND:
      reporter.onAiBackgroundDownloadClick();
      return;
    case AssetItemType.AI_TOOLS_IMAGE_MATTING:
      reporter.onRemoveBackgroundDownloadClick();
      return;
  }
}

function reportCampaignVideo({ type, extra }: AssetRecord, url: string) {
  const detail = { type: "video", url };
  if (type === RecordType.AI_TOOLS_MORWEN_VIDEO) {
    reporter.onEventClick("2025CHRISTMAS_DOWNLOAD", "CHRISTMAS_2025", detail);
  } else if (extra?.source === "CNY") {
    reporter.onEventClick("CNY_DOWNLOAD", "LUMORA_APP", detail);
  } else if (extra?.source === "VALENTINE") {
    reporter.onEventClick("VD_DOWNLOAD", "LUMORA_APP", detail);
  }
}
