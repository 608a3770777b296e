import { useAtomValue } from "jotai";
import { useState } from "react";
import { useTranslation } from "#i18n";
import { Button } from "#ui";
import { projectMetaAtom } from "../state/project.ts";
import { canDraw } from "./engine/can-draw.ts";
import riskPicture from "./risk.svg";

/** In place of a film that content review has blocked. */
export function RiskNotice() {
  const { t } = useTranslation();
  return (
    <div className="flex size-full flex-col items-center justify-center gap-4 text-center text-foreground-secondary text-sm">
      <img src={riskPicture} alt="" width={128} />
      {t("File violated regulations and is no longer accessible")}
    </div>
  );
}

/** Above the preview, while a copy of the film is made that every page can show. */
export function PreparationNotice() {
  const { t } = useTranslation();
  const { is_medium_pending: isPending } = useAtomValue(projectMetaAtom);
  return (
    <div role="status" className="min-w-0 self-center truncate text-foreground-secondary text-xs">
      {isPending && t("The film is still being prepared. Its words can be edited already.")}
    </div>
  );
}

/** Over a preview whose player couldn't be made. */
export function StartFailedNotice({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation();
  const [hasGraphics] = useState(canDraw);
  return (
    <div
      role="alert"
      className="absolute inset-0 flex flex-col items-center justify-center gap-4 text-center text-foreground-secondary text-sm"
    >
      {hasGraphics
        ? t("The preview can't be shown")
        : t("The preview can't be shown: it needs WebGL, which this computer doesn't offer now")}
      <Button onClick={onRetry}>{t("Try again")}</Button>
    </div>
  );
}
