import { useNavigate } from "react-router";
import { marketingVideoPath, reporter, smartingSlicingPath } from "#app";
import { useTranslation } from "#i18n";
import { CardGrid } from "./card-grid.tsx";
import captions from "./pictures/ai-captions.svg";
import longToShort from "./pictures/long-to-short.svg";
import marketingVideo from "./pictures/marketing-video.svg";

/** The main ways to make a film. */
export function FeatureCards({ onCaptions }: { onCaptions: () => void }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  return (
    <CardGrid>
      <FeatureCard
        title={t("Long to short")}
        description={t("Turn long videos into viral clips. 3 modes available.")}
        picture={longToShort}
        alt={t("Smart slicing content")}
        onClick={() => {
          reporter.onSmartClipCardClick();
          void navigate(smartingSlicingPath);
        }}
      />
      <FeatureCard
        title={t("Marketing Video")}
        description={t("Upload assets to create high-converting videos for your product or brand.")}
        picture={marketingVideo}
        alt={t("Marketing video content")}
        onClick={() => {
          reporter.onMarvidCardClick();
          void navigate(marketingVideoPath);
        }}
      />
      <FeatureCard
        title={t("AI Captions")}
        description={t("Edit video like a doc. Auto-add stylish captions, music & more.")}
        picture={captions}
        alt={t("AI caption content")}
        onClick={() => {
          reporter.onAICaptionCardClick();
          onCaptions();
        }}
      />
    </CardGrid>
  );
}

interface FeatureCardProps {
  title: string;
  /** Shown while the card is pointed at. */
  description: string;
  picture: string;
  alt: string;
  onClick: () => void;
}

function FeatureCard({ title, description, picture, alt, onClick }: FeatureCardProps) {
  return (
    <button
      type="button"
      aria-description={description}
      className="group relative flex h-60 cursor-pointer flex-col overflow-hidden rounded-2xl border bg-card text-left transition-colors hover:border-brand-hover"
      onClick={onClick}
    >
      <span
        aria-hidden
        className="absolute inset-0 m-auto size-44 transition-transform duration-200 group-hover:-rotate-90 motion-reduce:transition-none"
      >
        <span className="absolute -top-8 -left-16 size-32 rounded-full bg-[#8d80f0] opacity-30 blur-3xl" />
        <span className="absolute -right-16 -bottom-8 size-32 rounded-full bg-[#ee86a2] opacity-25 blur-3xl" />
      </span>
      <span className="relative px-5 pt-4 font-semibold text-lg">{title}</span>
      <img src={picture} alt={alt} className="relative min-h-0 flex-1 px-4 pt-2 pb-5" />
      <span
        aria-hidden
        className="absolute inset-x-0 bottom-0 flex h-2/3 items-end bg-linear-to-t from-60% from-card to-transparent px-5 pb-5 text-foreground-secondary text-sm opacity-0 transition-opacity duration-300 group-hover:opacity-100 group-focus-visible:opacity-100"
      >
        {description}
      </span>
    </button>
  );
}
