import { useTranslation } from "#i18n";

/** Stands where a page is still to come. */
export function PlaceholderPage({ name }: { name: string }) {
  const { t } = useTranslation();
  return (
    <div className="flex size-full min-h-40 items-center justify-center">
      <h1 className="font-medium text-2xl text-foreground-tertiary">{t(name)}</h1>
    </div>
  );
}
