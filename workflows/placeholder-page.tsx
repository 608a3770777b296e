/*
 * Shows a centred heading, the translation of the given name, above a fixed line saying that the
 * feature isn't available yet.
 */
import { useTranslation } from "#i18n";

/** Stands where a page is still to come. */
export function PlaceholderPage({ name }: { name: string }) {
  const { t } = useTranslation();
  return (
    <div className="flex size-full min-h-40 flex-col items-center justify-center gap-2">
      <h1 className="font-medium text-2xl">{t(name)}</h1>
      <p className="text-foreground-tertiary">{t("This feature is not available yet")}</p>
    </div>
  );
}
