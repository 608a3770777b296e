import { useTranslation } from "#i18n";
import { BrandBackground, Button, PopoverContent } from "#ui";

interface SwitchSiteGuideProps {
  dismiss(): void;
  /** Where the keyboard goes on from. */
  returnFocus(): void;
}

/** Stays until its button or Escape is pressed. */
export function SwitchSiteGuide({ dismiss, returnFocus }: SwitchSiteGuideProps) {
  const { t } = useTranslation();
  // At once: who presses Tab while the guide is still fading would be sent back.
  const close = () => {
    dismiss();
    returnFocus();
  };
  return (
    <PopoverContent
      side="right"
      align="end"
      sideOffset={24}
      aria-label={t("guide.switchEnv.title")}
      onEscapeKeyDown={close}
      onCloseAutoFocus={(event) => event.preventDefault()}
      className="dark w-96 bg-center bg-cover p-6"
      style={{ backgroundImage: `url("${BrandBackground}")` }}
    >
      <h2 className="font-semibold text-lg/6">{t("guide.switchEnv.title")}</h2>
      <p className="mt-2 text-foreground-secondary">{t("guide.switchEnv.desc")}</p>
      <div className="mt-5 flex justify-end">
        <Button variant="primary" onClick={close}>
          {t("guide.switchEnv.confirm")}
        </Button>
      </div>
    </PopoverContent>
  );
}
