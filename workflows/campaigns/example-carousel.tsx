import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useTranslation } from "#i18n";
import { Carousel, type CarouselApi, CarouselContent, CarouselItem, cn } from "#ui";
import type { Campaign, ShownExample } from "./campaigns.ts";

interface ExampleCarouselProps {
  campaign: Campaign;
  examples: readonly ShownExample[];
  selected: number;
  onSelect: (index: number) => void;
}

/** For the eye to rest between two films, in milliseconds. */
const PAUSE = 300;

/** Plays the films of the examples one after another. */
export function ExampleCarousel({
  campaign: { name, columns },
  examples,
  selected,
  onSelect,
}: ExampleCarouselProps) {
  const { t } = useTranslation();
  const [api, setApi] = useState<CarouselApi>();
  /** Of the selected film, in percent. */
  const [progress, setProgress] = useState(0);
  const films = useRef(new Map<number, HTMLVideoElement>());

  const read = useEffectEvent((carousel: CarouselApi) => onSelect(carousel.selectedScrollSnap()));
  useEffect(() => {
    if (!api) return;
    const select = () => read(api);
    api.on("select", select);
    return () => void api.off("select", select);
  }, [api]);
  // An example that was clicked beside the carousel.
  useEffect(() => {
    if (api && api.selectedScrollSnap() !== selected) api.scrollTo(selected, true);
  }, [api, selected]);

  useEffect(() => {
    setProgress(0);
    for (const [index, film] of films.current) {
      if (index !== selected) {
        film.pause();
        continue;
      }
      film.currentTime = 0;
      film.play().catch(() => {}); // The browser may want a click first.
    }
  }, [selected]);

  const hasEnded = progress === 100;
  useEffect(() => {
    if (!hasEnded) return;
    const timer = setTimeout(() => api?.scrollNext(), PAUSE);
    return () => clearTimeout(timer);
  }, [hasEnded, api]);

  /** How much of a film has been played, in percent. */
  const seenOf = (index: number) => {
    if (index === selected) return progress;
    return index < selected ? 100 : 0;
  };

  return (
    <div className="flex h-full flex-col justify-center gap-4">
      <Carousel opts={{ align: "start", loop: true }} setApi={setApi} className="min-w-0">
        <CarouselContent>
          {examples.map(({ film, thumbnail }, index) => (
            <CarouselItem key={film}>
              <video
                ref={(element) => {
                  if (element) films.current.set(index, element);
                  return () => void films.current.delete(index);
                }}
                src={film}
                poster={thumbnail}
                muted
                autoPlay={index === selected}
                playsInline
                className="aspect-video w-full rounded-lg bg-white/5 object-cover"
                onTimeUpdate={({ currentTarget: { currentTime, duration } }) => {
                  // The last moment is the end's to tell.
                  if (index === selected && duration > 0) {
                    setProgress(Math.min(99.9, (currentTime / duration) * 100));
                  }
                }}
                onEnded={() => index === selected && setProgress(100)}
              />
            </CarouselItem>
          ))}
        </CarouselContent>
      </Carousel>
      <div className={cn("grid gap-x-4 gap-y-2 text-center text-xs", columns)}>
        {examples.map(({ film }, index) => (
          <p
            key={film}
            className={cn(index === selected ? "text-foreground" : "text-foreground-tertiary")}
          >
            {t.global.getText(`event.${name}.example${index + 1}`)}
          </p>
        ))}
        {examples.map(({ film }, index) => (
          <span key={film} aria-hidden className="h-0.5 overflow-hidden rounded-full bg-white/25">
            <span
              className="block h-full bg-white transition-[width] duration-300 ease-linear"
              style={{ width: `${seenOf(index)}%` }}
            />
          </span>
        ))}
      </div>
    </div>
  );
}
