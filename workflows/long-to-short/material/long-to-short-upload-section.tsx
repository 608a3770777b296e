import { useState } from "react";
import type { LongToShortExample, LongToShortResources } from "#app/contract";
import { useTranslation } from "#i18n";
import { Button } from "#ui";
import type { LongVideoDescriptor } from "../options/long-to-short-config.ts";
import { LongVideoUploader } from "./long-video-uploader.tsx";
import { useLongVideo } from "./use-long-video.ts";
import { useSampleVideos } from "./use-sample-videos.ts";
import { VideoLinkImport } from "./video-link-import.tsx";

interface LongToShortUploadSectionProps {
  sessionId: string;
  samples: LongToShortResources["examples"];
  /** Gets nothing when the film goes. */
  onVideoData: (video?: LongVideoDescriptor, sample?: LongToShortExample) => void;
  /** Whether a sample is on its way, which will replace the film. */
  isSampleLoading: boolean;
  onIsSampleLoading: (isLoading: boolean) => void;
}

/** Takes one film: a file, the film of a link, or a sample. */
export function LongToShortUploadSection({
  sessionId,
  samples,
  onVideoData,
  isSampleLoading,
  onIsSampleLoading,
}: LongToShortUploadSectionProps) {
  const { t } = useTranslation();
  const [isImporting, setImporting] = useState(false);
  const video = useLongVideo(sessionId, onVideoData);
  const trySample = useSampleVideos(
    samples,
    ({ example, duration, thumbnail }) => {
      const { id, file_bs_key, title = t("Sample Video"), url } = example;
      video.show({ status: "completed", name: title, duration, thumbnail, source: url });
      onVideoData({ file_id: id, file_bs_key, title, duration, isSample: true }, example);
    },
    onIsSampleLoading,
  );
  const isBusy = isImporting || isSampleLoading;

  return (
    <section className="flex flex-col gap-3">
      <div className="flex items-center justify-between">
        <h2 className="font-medium">{t("Upload video")}</h2>
        <Button
          variant="link"
          size="none"
          disabled={isBusy || video.isUploading}
          loading={isSampleLoading}
          onClick={() => void trySample()}
        >
          {isSampleLoading ? t("Loading") : t("Try a sample")}
        </Button>
      </div>
      <VideoLinkImport
        sessionId={sessionId}
        isDisabled={isBusy || video.isUploading}
        hasFilm={video.item !== undefined && video.item.status !== "reject"}
        onIsImporting={(isStarting) => {
          setImporting(isStarting);
          if (isStarting) video.resetVideo();
        }}
        onLinkImport={({ title, duration, cover_url, ...link }) => {
          const name = title || t("Imported Video");
          video.show({ status: "completed", name, duration, thumbnail: cover_url });
          onVideoData({ ...link, title: name, duration });
        }}
      />
      <LongVideoUploader
        item={video.item}
        isDisabled={isBusy}
        onFile={video.take}
        onDelete={video.resetVideo}
      />
    </section>
  );
}
