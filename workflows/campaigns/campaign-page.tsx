import { useEffect, useId, useState } from "react";
import { useNavigate } from "react-router";
import { getText2VideoExamples, homePath, loadOnUse, reporter } from "#app";
import { getLocale, useTranslation } from "#i18n";
import { Button, cn, QIconComponent, Textarea } from "#ui";
import { type Campaign, languagePicture, readExample, type ShownExample } from "./campaigns.ts";
import { ExampleButtons } from "./example-buttons.tsx";
import { Failed, Film, Processing } from "./film-view.tsx";
import { useCampaignFilm } from "./use-campaign-film.ts";

const ExampleCarousel = loadOnUse(
  async () => (await import("./example-carousel.tsx")).ExampleCarousel,
);
const ChristmasContact = loadOnUse(
  async () => (await import("./christmas-contact.tsx")).ChristmasContact,
);

/**
 * Makes a film of a text for one season. It comes with the application's main script, so what isn't
 * seen at once is loaded on use.
 */
export function CampaignPage({ campaign }: { campaign: Campaign }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const [language] = useState(() => getLocale() || "en");
  const [examples, setExamples] = useState<readonly ShownExample[]>([]);
  const [selected, setSelected] = useState(0);
  const [prompt, setPrompt] = useState("");
  const { state, generate } = useCampaignFilm(campaign);
  const animation = useAnimationData(campaign.loadingAnimationUrl);
  const promptId = useId();

  useEffect(() => {
    let isGone = false;
    getText2VideoExamples().then(
      (answer) => {
        if (isGone) return;
        const shown = answer[campaign.examples].map((example) => readExample(example, language));
        setExamples(shown);
        setPrompt((last) => last || (shown[0]?.prompt ?? ""));
      },
      (error) => console.error("There are no examples:", error),
    );
    return () => {
      isGone = true;
    };
  }, [campaign, language]);

  const isProcessing = state.status === "processing";
  return (
    // Dark in every theme, as its pictures are.
    <div
      className="dark relative flex h-full min-h-187 flex-col items-center gap-4 overflow-hidden bg-center bg-cover px-16 py-8 text-foreground"
      style={{ backgroundImage: `url("${campaign.background}")` }}
    >
      {campaign.corners?.map((corner, index) => (
        <img
          key={corner}
          src={corner}
          alt=""
          className={cn("pointer-events-none absolute bottom-0 w-60", index ? "right-0" : "left-0")}
        />
      ))}
      <Button
        size="icon"
        aria-label={t("Home")}
        className="absolute top-6 left-6 rounded-full bg-black/40 hover:bg-black/60"
        onClick={() => void navigate(homePath)}
      >
        <QIconComponent name="lumora_common_system_arrow_undo" size={16} />
      </Button>
      <h1>
        <img
          src={languagePicture(`${campaign.name}-title`, language)}
          alt={t(campaign.title)}
          className="h-20"
        />
      </h1>
      <p className="text-center text-sm">
        {t(`event.${campaign.name}.desc`)} <Contact pageKey={campaign.PAGE_KEY} />
      </p>
      <div className="relative flex min-h-0 w-full max-w-300 flex-1 rounded-2xl bg-linear-to-br from-white/60 to-white/10 p-px">
        <div className="flex w-full gap-6 rounded-[15px] bg-neutral-1/90 p-6">
          <section className="flex min-w-0 flex-1 flex-col gap-4">
            <label htmlFor={promptId} className="sr-only">
              {t("Prompt")}
            </label>
            <div className="min-h-30 flex-1 *:h-full">
              <Textarea
                id={promptId}
                value={prompt}
                maxLength={5000}
                useScrollMask
                highlightDoubleQuoted
                placeholder={t("event.prompt.placeholder")}
                className="h-full"
                onChange={({ target }) => setPrompt(target.value)}
              />
            </div>
            <p className="text-foreground-tertiary text-xs">{t("event.examples.hint")}</p>
            <ExampleButtons
              campaign={campaign}
              examples={examples}
              selected={selected}
              isDisabled={isProcessing}
              onChoose={(index, prompt) => {
                setPrompt(prompt);
                setSelected(index);
              }}
            />
            <Button
              variant="gradient"
              size="lg"
              disabled={isProcessing || prompt.trim() === ""}
              onClick={() => void generate(prompt)}
            >
              {t("Generate")}
            </Button>
          </section>
          <section className="hidden w-3/5 min-w-0 lg:block">
            {state.status === "empty" && examples.length > 0 && (
              <ExampleCarousel
                campaign={campaign}
                examples={examples}
                selected={selected}
                onSelect={setSelected}
              />
            )}
            {state.status === "processing" && (
              <Processing campaign={campaign} animation={animation} />
            )}
            {state.status === "succeed" && <Film campaign={campaign} film={state} />}
            {state.status === "failed" && <Failed picture={campaign.failedPicture} />}
          </section>
        </div>
      </div>
    </div>
  );
}

/** The way to the product's community. */
function Contact({ pageKey }: { pageKey: string }) {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  /** From its first opening on, the dialog stays and keeps what was chosen. */
  const [isLoaded, setLoaded] = useState(false);
  const change = (open: boolean) => {
    setOpen(open);
    if (open) reporter.onEventShow("CHRISTMAS_INVITE_VIEW", pageKey);
    else reporter.onEventClick("CHRISTMAS_INVITE_CLOSE", pageKey);
  };
  return (
    <>
      <Button
        variant="link"
        size="none"
        className="underline"
        onClick={() => {
          reporter.onEventClick("CHRISTMAS_CONTACTUS", pageKey);
          setLoaded(true);
          change(true);
        }}
      >
        {t("Contact us")}
      </Button>
      {isLoaded && <ChristmasContact open={isOpen} onOpenChange={change} />}
    </>
  );
}

/** Without its data there is no animation, and nothing else is missing. */
function useAnimationData(address: string | undefined): object | undefined {
  const [data, setData] = useState<object>();
  useEffect(() => {
    if (!address) return;
    const ending = new AbortController();
    fetch(address, { signal: ending.signal })
      .then((answer) => (answer.ok ? answer.json() : undefined))
      .then(setData)
      .catch(() => {});
    return () => ending.abort();
  }, [address]);
  return data;
}
