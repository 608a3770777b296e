import { LongToShortType } from "#app/contract";
import type { SourceText } from "#i18n";
import { LongToShortResultsView } from "../long-to-short/results/long-to-short-results-view.tsx";
import { ImagePreviewModal } from "../preview/image-preview-modal.tsx";
import { VideoPreviewModal } from "../preview/video-preview-modal.tsx";
import { ScriptVideoResultsView } from "../script-to-video/results/script-video-results-view.tsx";
import type { AssetEntry } from "./asset-entries.ts";
import { fileNameOf, isDirectlyDownloaded, reportDownload } from "./downloads.ts";
import { AssetItemType, AssetResultType } from "./items/asset-item.ts";

interface AssetViewerProps {
  entry: AssetEntry;
  /** Names the way back from a folder. */
  backTitle: SourceText;
  onClose: () => void;
}

/** Shows the results of an entry over the whole window. */
export function AssetViewer({ entry, backTitle, onClose }: AssetViewerProps) {
  const { item, origin } = entry;
  const { extra = {} } = origin;
  if (item.type === AssetItemType.ASSET_SMART_SLICE) {
    const type = Object.values(LongToShortType).find((mode) => mode === origin.type);
    if (!type) return null;
    const result = { type, results: extra.long2short_results ?? [] };
    return <LongToShortResultsView backTitle={backTitle} result={result} onBack={onClose} />;
  }
  if (item.type === AssetItemType.ASSET_SCRIPT_VIDEO) {
    const results = extra.script_video_results ?? [];
    return <ScriptVideoResultsView backTitle={backTitle} results={results} onBack={onClose} />;
  }
  const title = fileNameOf(origin);
  if (item.resultType === AssetResultType.VIDEO) {
    return <VideoPreviewModal src={item.videoUrl ?? ""} title={title} onClose={onClose} />;
  }
  const images = extra.design_ai_result?.design_ai_resource_items ?? [];
  return (
    <ImagePreviewModal
      src={item.imageUrl ?? ""}
      srcs={images.map(({ image_url_big }) => image_url_big)}
      isShowDownload
      isDirectlyDownload={isDirectlyDownloaded(origin)}
      title={title}
      onClose={onClose}
      onStartDownload={(url) => reportDownload(entry, url)}
    />
  );
}
