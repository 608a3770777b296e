import { useTranslation } from "#i18n";
import { WebPlayerView, type WebPlayerViewProps } from "#player/view";
import { cn } from "#ui";

interface FilmPictureProps extends WebPlayerViewProps {
  hasFailed: boolean;
}

/** A film, or the news that it can't be played: it is tried again when it is asked to play. */
export function FilmPicture({ hasFailed, className, ...view }: FilmPictureProps) {
  const { t } = useTranslation();
  return (
    <div className={cn("relative size-full", className)}>
      <WebPlayerView {...view} className="size-full" />
      {hasFailed && (
        <p
          role="alert"
          className="absolute inset-0 flex items-center justify-center text-balance bg-black/60 p-4 text-center text-sm text-white"
        >
          {t("This video can't be played. Please try again.")}
        </p>
      )}
    </div>
  );
}
