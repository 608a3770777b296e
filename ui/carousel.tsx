/*
 * Wraps Embla in a section and shares its viewport ref, its api and the orientation with the parts
 * inside through a context. The content hands the viewport to Embla, the arrows and dots send
 * moves to the api, and the dots listen to it to learn where it stands. The api is undefined until
 * Embla has started, so each part that uses it allows for that.
 */
import useEmblaCarousel, { type UseEmblaCarouselType } from "embla-carousel-react";
import { type ComponentProps, createContext, use, useEffect, useMemo, useState } from "react";
import { useTranslation } from "#i18n";
import { Button } from "./button.tsx";
import { cn } from "./cn.ts";
import { QIconComponent } from "./icon.tsx";

/** The carousel's handle: the chosen slide, moves to another, and its "select" and "reInit" notices. */
export type CarouselApi = NonNullable<UseEmblaCarouselType[1]>;
/**
 * Taken from the hook's own signature: the first entry is its options, the second its plugins.
 */
type EmblaArguments = Parameters<typeof useEmblaCarousel>;

type CarouselState = {
  viewport: UseEmblaCarouselType[0];
  api: CarouselApi | undefined;
  orientation: "horizontal" | "vertical";
};

/**
 * The default is undefined so that useCarousel can tell a missing Carousel from a real state.
 */
const CarouselContext = createContext<CarouselState | undefined>(undefined);

export function useCarousel(): CarouselState {
  const state = use(CarouselContext);
  if (!state) throw new Error("A part of a carousel stands outside of it.");
  return state;
}

type CarouselProps = ComponentProps<"section"> & {
  opts?: EmblaArguments[0];
  plugins?: EmblaArguments[1];
  orientation?: CarouselState["orientation"];
  setApi?: (api: CarouselApi) => void;
};

export function Carousel({
  opts,
  plugins,
  orientation = "horizontal",
  setApi,
  className,
  ...props
}: CarouselProps) {
  // The axis comes after the caller's opts, so orientation decides even if opts names another
  // axis. The caller's breakpoints are kept, but the entry for reduced motion comes last and makes
  // moves immediate with a duration of 0.
  const [viewport, api] = useEmblaCarousel(
    {
      ...opts,
      axis: orientation === "horizontal" ? "x" : "y",
      breakpoints: { ...opts?.breakpoints, "(prefers-reduced-motion: reduce)": { duration: 0 } },
    },
    plugins,
  );
  // Waits for the api, then hands it out again whenever the api or setApi changes. A setApi
  // created anew on each render is therefore called after each render; a stable one is called once
  // per api.
  useEffect(() => {
    if (api) setApi?.(api);
  }, [api, setApi]);

  // Keeps the same object between renders while its three values stay the same, so a render of
  // Carousel alone doesn't redraw each part that reads the context.
  const state = useMemo(() => ({ viewport, api, orientation }), [viewport, api, orientation]);
  return (
    <CarouselContext value={state}>
      <section className={cn("relative", className)} {...props} />
    </CarouselContext>
  );
}

/**
 * Embla measures the outer element, which clips, and moves its first child, the row of slides. The
 * caller's className and props go to that inner row. Its negative margin cancels the padding of
 * the first slide, so -ml-4 and pl-4 add up to no indent.
 */
export function CarouselContent({ className, ...props }: ComponentProps<"div">) {
  const { viewport, orientation } = useCarousel();
  return (
    <div ref={viewport} className="overflow-hidden">
      <div
        className={cn("flex", orientation === "horizontal" ? "-ml-4" : "-mt-4 flex-col", className)}
        {...props}
      />
    </div>
  );
}

/**
 * The gap is padding inside the slide, so it counts towards the slide's basis: one slide at
 * basis-full fills the row exactly, gap included.
 */
export function CarouselItem({ className, ...props }: ComponentProps<"div">) {
  const { orientation } = useCarousel();
  return (
    // biome-ignore lint/a11y/useSemanticElements: a slide is no set of form fields
    <div
      role="group"
      aria-roledescription="slide"
      className={cn(
        "min-w-0 shrink-0 grow-0 basis-full",
        orientation === "horizontal" ? "pl-4" : "pt-4",
        className,
      )}
      {...props}
    />
  );
}

export function CarouselPrevious(props: ComponentProps<typeof Button>) {
  return <MoveButton direction="previous" {...props} />;
}

export function CarouselNext(props: ComponentProps<typeof Button>) {
  return <MoveButton direction="next" {...props} />;
}

/**
 * Arrows sit 3rem outside the carousel's edge. In a vertical one the quarter turn clockwise makes
 * the left arrow point up and the right arrow point down.
 */
const places = {
  previous: {
    horizontal: "inset-y-0 -left-12 my-auto",
    vertical: "inset-x-0 -top-12 mx-auto rotate-90",
  },
  next: {
    horizontal: "inset-y-0 -right-12 my-auto",
    vertical: "inset-x-0 -bottom-12 mx-auto rotate-90",
  },
};

/**
 * onClick is taken out of the props because the rest are spread last and would otherwise replace
 * the handler that moves the carousel. Other props in that spread, such as type, do override the
 * ones set here.
 */
function MoveButton({
  direction,
  variant = "rounded",
  size = "rounded",
  className,
  onClick,
  ...props
}: ComponentProps<typeof Button> & { direction: keyof typeof places }) {
  const { t } = useTranslation();
  const { api, orientation } = useCarousel();
  const isNext = direction === "next";
  return (
    <Button
      type="button"
      variant={variant}
      size={size}
      className={cn("absolute size-8", places[direction][orientation], className)}
      onClick={(event) => {
        // The caller's handler runs first and can't hold back the move. Before the api exists, a
        // press runs only that handler.
        onClick?.(event);
        if (isNext) api?.scrollNext();
        else api?.scrollPrev();
      }}
      {...props}
    >
      <QIconComponent
        name={`lumora_common_system_arrow${isNext ? "right" : "left"}_tree`}
        size={14}
      />
      <span className="sr-only">{isNext ? t("Next slide") : t("Previous slide")}</span>
    </Button>
  );
}

/** One dot for each position at which the carousel comes to rest. */
export function CarouselDots({ className, ...props }: ComponentProps<"div">) {
  const { api } = useCarousel();
  // With a count of 0, no dot is drawn until Embla can be asked.
  const [dots, setDots] = useState({ count: 0, chosen: 0 });
  useEffect(() => {
    if (!api) return;
    const read = () =>
      setDots({ count: api.scrollSnapList().length, chosen: api.selectedScrollSnap() });
    // Reads once straight away, since Embla only reports later changes; without it the dots would
    // be missing until the first move.
    read();
    // "select" moves the mark, while "reInit" also recounts, as a new layout can change the number
    // of resting positions.
    api.on("select", read).on("reInit", read);
    return () => {
      // Has to be given the very function that was registered, or Embla would keep calling it.
      api.off("select", read).off("reInit", read);
    };
  }, [api]);
  return (
    <div className={cn("flex justify-center gap-3", className)} {...props}>
      {Array.from({ length: dots.count }, (_, index) => (
        <button
          // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its position
          key={index}
          type="button"
          aria-label={`Go to slide ${index + 1}`}
          aria-current={index === dots.chosen || undefined}
          className="h-2.5 w-6 cursor-pointer rounded-full bg-neutral-12/50 transition-[width,background-color] duration-300 hover:bg-neutral-12/60 aria-current:w-13.5 aria-current:bg-neutral-12/70 motion-reduce:transition-none"
          onClick={() => api?.scrollTo(index)}
        />
      ))}
    </div>
  );
}
