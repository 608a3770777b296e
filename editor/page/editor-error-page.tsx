import { DEFAULT_INDEX, useCustomNavigate } from "#app";
import { useTranslation } from "#i18n";
import { Button } from "#ui";

/** Stands in place of a project that can't be opened. */
export function EditorErrorPage({ reason }: { reason: string }) {
  const { t } = useTranslation();
  const navigate = useCustomNavigate();
  return (
    <div className="flex size-full flex-col items-center justify-center gap-6 px-8 text-center">
      <p role="alert" className="max-w-lg text-balance text-lg">
        {reason}
      </p>
      <Button variant="primary" onClick={() => navigate(DEFAULT_INDEX)}>
        {t("Back to home")}
      </Button>
    </div>
  );
}
