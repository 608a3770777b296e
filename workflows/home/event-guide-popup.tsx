import Autoplay from "embla-carousel-autoplay";
import { useEffect, useState } from "react";
import { useNavigate } from "react-router";
import { CONTENT_URL, isUserBusy, LStorage, reporter, whenFree } from "#app";
import { getLocale, useTranslation } from "#i18n";
import {
  Button,
  Carousel,
  type CarouselApi,
  CarouselContent,
  CarouselDots,
  CarouselItem,
  cn,
  Dialog,
  DialogContent,
  DialogTitle,
  QIconComponent,
} from "#ui";
import { focusPanel } from "../preview/focus-panel.ts";
import { endFirstVisit, isFirstVisit } from "./first-visit.ts";

const OPENING_DELAY = 2000;
const SLIDE_TIME = 3000;

const slides = [
  {
    event: "cny",
    button: "CNY_EXPERIENCE_BUTTON",
    accent: "#f7a35c",
    gradient: "linear-gradient(100deg, #e2383f, #f0803f)",
    outline: "linear-gradient(160deg, #ffd27a, #e2383f 60%, #f7c35c)",
  },
  {
    event: "valentine",
    button: "VALENTINE_EXPERIENCE_BUTTON",
    accent: "#f59ac0",
    gradient: "linear-gradient(100deg, #a05ae0, #ee5f97)",
    outline: "linear-gradient(160deg, #ffc1d6, #a05ae0 60%, #f77aa8)",
  },
] as const;
type Slide = (typeof slides)[number];

/** Shows a newcomer the seasonal campaigns, until it has been closed or followed once. */
export function EventGuidePopup() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const [isOpen, setOpen] = useState(false);
  const [api, setApi] = useState<CarouselApi>();
  const [shown, setShown] = useState(0);
  const [autoplay] = useState(() => Autoplay({ delay: SLIDE_TIME, stopOnInteraction: true }));

  useEffect(() => {
    if (!isFirstVisit()) return;
    const open = () => {
      setOpen(true);
      reporter.onChristmasExperienceShow();
    };
    // The sidebar's hint on languages comes first.
    return whenFree(OPENING_DELAY, open, () => !LStorage.getSwitchEnvGuideStatus() || isUserBusy());
  }, []);

  useEffect(() => {
    if (!api) return;
    const read = () => setShown(api.selectedScrollSnap());
    api.on("select", read);
    return () => void api.off("select", read);
  }, [api]);

  const close = () => {
    reporter.onChristmasExperienceClose();
    endFirstVisit();
    setOpen(false);
  };
  const follow = ({ event, button }: Slide) => {
    reporter.onEventTry(button);
    endFirstVisit();
    setOpen(false);
    void navigate(`/events/${event}`);
  };

  return (
    <Dialog open={isOpen} onOpenChange={close}>
      <DialogContent
        hideCloseButton
        aria-describedby={undefined}
        onOpenAutoFocus={focusPanel}
        className="w-100 gap-4 border-0 bg-transparent p-0 shadow-none"
      >
        <DialogTitle className="sr-only">{t("More Tools")}</DialogTitle>
        <Carousel opts={{ loop: true }} plugins={[autoplay]} setApi={setApi} className="min-w-0">
          <div className="relative overflow-hidden rounded-2xl p-0.5">
            {slides.map(({ event, outline }, index) => (
              <span
                key={event}
                aria-hidden
                className={cn(
                  "absolute inset-0 transition-opacity duration-500",
                  index !== shown && "opacity-0",
                )}
                style={{ background: outline }}
              />
            ))}
            <div className="relative overflow-hidden rounded-[14px] bg-neutral-1">
              <CarouselContent className="ml-0">
                {slides.map((slide, index) => (
                  <CarouselItem
                    key={slide.event}
                    inert={index !== shown}
                    // The picture gives way in a low window.
                    className="h-154.5 max-h-[calc(100svh-var(--desktop-title-bar-height,0px)-4.5rem)] pl-0"
                  >
                    <GuideSlide slide={slide} onTry={() => follow(slide)} />
                  </CarouselItem>
                ))}
              </CarouselContent>
            </div>
            <Button
              type="button"
              size="none"
              className="absolute top-3 right-3 size-7 rounded-full bg-black/40 text-white hover:bg-black/60"
              aria-label={t("Close")}
              onClick={close}
            >
              <QIconComponent name="lumora_common_system_close" className="size-3.5!" />
            </Button>
          </div>
          <CarouselDots className="pt-4 pb-1" />
        </Carousel>
      </DialogContent>
    </Dialog>
  );
}

function GuideSlide({ slide, onTry }: { slide: Slide; onTry: () => void }) {
  const { t } = useTranslation();
  const { event, accent, gradient } = slide;
  const language = getLocale() === "zh" ? "zh" : "en";
  return (
    <div className="flex h-full flex-col">
      <img
        src={`${CONTENT_URL}events/guide-${event}-${language}.svg`}
        alt=""
        draggable={false}
        className="min-h-0 w-full flex-1 object-cover object-bottom"
      />
      <div className="flex flex-col items-center gap-3 p-6 text-center">
        <h3 className="font-semibold text-xl">{t(`guide.${event}.title`)}</h3>
        <p className="text-foreground-secondary text-sm">{t(`guide.${event}.desc`)}</p>
        <p className="flex w-full items-center gap-2 text-xs" style={{ color: accent }}>
          <span className="h-px flex-1 bg-linear-to-r from-transparent to-current" />
          {t("Morwen O1 Model")}
          <QIconComponent name="lumora_common_system_comesoon" size={10} />
          {t("Free Experience")}
          <span className="h-px flex-1 bg-linear-to-l from-transparent to-current" />
        </p>
        <Button
          type="button"
          size="lg"
          className="w-full text-white hover:opacity-90"
          style={{ background: gradient }}
          onClick={onTry}
        >
          {t("Try Now")}
        </Button>
      </div>
    </div>
  );
}
