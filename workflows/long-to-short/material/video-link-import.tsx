import { type FormEvent, useId, useState } from "react";
import { urlVideoUpload } from "#app";
import type { LinkVideo } from "#app/contract";
import { useTranslation } from "#i18n";
import { Button, cn, type IconName, QIconComponent } from "#ui";

/** Named in the empty field. */
const LINK_IMPORT_PLATFORMS: { name: string; icon: IconName }[] = [
  { name: "TikTok", icon: "lumora_common_system_tiktok" },
  { name: "WeiBo", icon: "lumora_common_system_weibo" },
  { name: "RedBook", icon: "lumora_common_system_redbook" },
  { name: "WebB", icon: "lumora_common_system_web_b" },
];

interface VideoLinkImportProps {
  sessionId: string;
  isDisabled?: boolean;
  /** Whether there is a film, from wherever. */
  hasFilm: boolean;
  /** Gets the film that the link leads to. */
  onLinkImport: (video: LinkVideo) => void;
  /** Called when an import starts and when it ends. */
  onIsImporting: (isImporting: boolean) => void;
}

/** Lets the service fetch a film by its link. */
export function VideoLinkImport({
  sessionId,
  isDisabled = false,
  hasFilm,
  onLinkImport,
  onIsImporting,
}: VideoLinkImportProps) {
  const { t } = useTranslation();
  const [text, setText] = useState("");
  const [isImporting, setImporting] = useState(false);
  const [hasFailed, setFailed] = useState(false);
  const errorId = useId();
  if (hasFilm && hasFailed) setFailed(false);

  const importLink = async (event: FormEvent) => {
    event.preventDefault();
    const url = text.trim();
    if (!url || isDisabled || isImporting) return;
    setFailed(false);
    setImporting(true);
    onIsImporting(true);
    try {
      const video = await urlVideoUpload({ session_id: sessionId, url });
      if (video.duration > 0) onLinkImport(video);
      else setFailed(true);
    } catch (error) {
      console.error("A link was not imported", error);
      setFailed(true);
    }
    setImporting(false);
    onIsImporting(false);
  };

  return (
    <div className="flex flex-col gap-1">
      <form
        onSubmit={(event) => void importLink(event)}
        className={cn(
          "flex h-10 items-center gap-2 rounded-md border border-input bg-background pr-2 pl-3 transition-colors focus-within:border-brand-active",
          !isDisabled && "not-focus-within:hover:border-brand-hover",
          hasFailed && "border-negative!",
        )}
      >
        <QIconComponent name="lumora_common_system_link" size={16} className="shrink-0" />
        <div className="relative min-w-0 flex-1 text-sm">
          <input
            value={text}
            disabled={isDisabled || isImporting}
            aria-label={t("Import from link")}
            aria-invalid={hasFailed}
            aria-describedby={hasFailed ? errorId : undefined}
            onChange={({ target }) => setText(target.value)}
            className="w-full truncate bg-transparent outline-none disabled:cursor-not-allowed disabled:opacity-50"
          />
          {!text && <PlatformHint />}
        </div>
        <Button
          type="submit"
          variant="primary"
          size="sm"
          disabled={isDisabled || isImporting || !text}
        >
          {isImporting && (
            <QIconComponent
              name="lumora_common_system_loading02"
              size={16}
              className="animate-spin"
            />
          )}
          {isImporting ? t("Parsing") : t("Import from link")}
        </Button>
      </form>
      {hasFailed && (
        <p id={errorId} role="alert" className="text-negative text-xs">
          {t("Parsing failed.")}
        </p>
      )}
    </div>
  );
}

function PlatformHint() {
  const { t } = useTranslation();
  return (
    <span className="pointer-events-none absolute inset-0 flex items-center gap-1.5 text-muted-foreground">
      <span className="truncate">{t("Enter a link, supports")}</span>
      {LINK_IMPORT_PLATFORMS.map(({ name, icon }) => (
        <span
          key={name}
          title={name}
          className="flex size-5 shrink-0 items-center justify-center rounded-full bg-neutral-4"
        >
          <QIconComponent name={icon} size={14} />
        </span>
      ))}
    </span>
  );
}
