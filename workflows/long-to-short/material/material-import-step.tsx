import type { LongToShortResources } from "#app/contract";
import { useTranslation } from "#i18n";
import { ChoiceChip } from "../../wizard/choice-chip.tsx";
import { HelpIcon } from "../../wizard/help-icon.tsx";
import type {
  LongToShortConfig,
  LongVideoDescriptor,
  Scene,
} from "../options/long-to-short-config.ts";
import type { ClipInterval } from "./clip-interval.ts";
import { ClipIntervalSlider } from "./clip-interval-slider.tsx";
import { LongToShortUploadSection } from "./long-to-short-upload-section.tsx";

interface MaterialImportStepProps {
  sessionId: string;
  config: LongToShortConfig;
  resources: LongToShortResources;
  /** A sample comes with the scene that it shows. */
  onVideoData: (video?: LongVideoDescriptor, sampleScene?: Scene) => void;
  isSampleLoading: boolean;
  onIsSampleLoading: (isLoading: boolean) => void;
  onInterval: (interval: ClipInterval) => void;
  onScene: (scene: Scene) => void;
}

/** The film, the part of it that is used, and what it shows. */
export function MaterialImportStep({
  sessionId,
  config: { videoData, interval, scene },
  resources: { scenes, examples },
  onVideoData,
  isSampleLoading,
  onIsSampleLoading,
  onInterval,
  onScene,
}: MaterialImportStepProps) {
  const { t } = useTranslation();
  return (
    <div className="flex flex-col gap-8">
      <LongToShortUploadSection
        sessionId={sessionId}
        isSampleLoading={isSampleLoading}
        onIsSampleLoading={onIsSampleLoading}
        samples={examples}
        onVideoData={(video, sample) =>
          onVideoData(
            video,
            sample && (scenes.find(({ id }) => id === sample.scene_id) ?? scenes[0]),
          )
        }
      />
      {videoData && interval && (
        <ClipIntervalSlider
          duration={videoData.duration}
          interval={interval}
          onInterval={onInterval}
        />
      )}
      {scenes.length > 0 && (
        <section className="flex flex-col gap-3">
          <h2 className="flex items-center gap-1 font-medium">
            {t("Scene")}
            <HelpIcon text={t("For best results, choose the scene that fit your video")} />
          </h2>
          <div className="flex flex-wrap gap-2">
            {scenes.map((one) => (
              <ChoiceChip key={one.id} isChosen={one.id === scene?.id} onClick={() => onScene(one)}>
                {t.global.getText(one.name)}
              </ChoiceChip>
            ))}
          </div>
        </section>
      )}
    </div>
  );
}
