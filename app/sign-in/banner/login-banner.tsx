/*
 * Shows a stack of pictures of which one is opaque, and fades to another when the current index
 * changes. A timer, a mouse drag and the dots all set that one index. A drag in progress stops the
 * timer, so the two never move the slide at the same time. Below the medium breakpoint the banner
 * has no width.
 */
import { useEffect, useState } from "react";
import { useTranslation } from "#i18n";
import { cn } from "#ui";
import { dragSteps, nextSlide } from "./slides.ts";

const pictures = Object.values(
  import.meta.glob<string>("./pictures/*.webp", { eager: true, import: "default" }),
);

/** Pictures that change by themselves, by a drag or by their dots, with the slogan above them. */
export function LoginBanner() {
  const { t, rich } = useTranslation();
  const [current, setCurrent] = useState(0);
  const [dragStart, setDragStart] = useState<number>();
  // Compared with undefined because 0 is a valid position to start from, at the left edge of the
  // window.
  const isDragged = dragStart !== undefined;
  const hasMore = pictures.length > 1;

  // The updater form reads the latest slide, so the timer needn't restart on every change. After a
  // drag it starts anew, with a full five seconds until the next picture.
  useEffect(() => {
    if (isDragged || !hasMore) return;
    const timer = setInterval(
      () => setCurrent((slide) => nextSlide(slide, pictures.length, 1)),
      5000,
    );
    return () => clearInterval(timer);
  }, [isDragged, hasMore]);

  // Reading `current` directly is fine here, since the timer rests during a drag. A mouse press on
  // a dot bubbles through here too, and the click that follows then sets the dot's own slide.
  const endDrag = (end: number) => {
    // The button may be released here without a drag, as when it was pressed elsewhere or the
    // pointer left in between, which drops the drag.
    if (dragStart === undefined) return;
    setCurrent(nextSlide(current, pictures.length, dragSteps(dragStart, end)));
    setDragStart(undefined);
  };

  return (
    // The mouse is one of three ways; the dots below serve the keyboard.
    // biome-ignore lint/a11y/noStaticElementInteractions: see above.
    <div
      className="relative h-full w-0 shrink-0 select-none overflow-hidden md:w-1/2"
      onMouseDown={(event) => hasMore && setDragStart(event.clientX)}
      onMouseUp={(event) => endDrag(event.clientX)}
      onMouseLeave={() => setDragStart(undefined)}
    >
      {pictures.map((picture, slide) => (
        <img
          key={picture}
          src={picture}
          alt={`${t("Slide")} ${slide + 1}`}
          aria-hidden={slide !== current}
          draggable={false}
          className={cn(
            "absolute inset-0 size-full object-cover transition-opacity duration-500",
            slide !== current && "opacity-0",
          )}
        />
      ))}
      <div className="absolute top-12 right-12 left-12 hidden md:block">
        <div className="w-fit rounded-xl bg-black/40 px-6 py-5 text-white blur-safe:backdrop-blur-md">
          <p className="font-semibold text-3xl">
            {rich("home.hero.slogan", {
              highlight: (content) => (
                <span className="bg-brand-gradient bg-clip-text text-transparent">{content}</span>
              ),
            })}
          </p>
          <p className="mt-2 text-sm text-white/80">
            {t("Add stylish captions,sound effects or B-roll by Lumora AI.")}
          </p>
        </div>
      </div>
      {hasMore && (
        <div className="absolute inset-x-0 bottom-8 flex justify-center gap-2">
          {pictures.map((picture, slide) => (
            <button
              key={picture}
              type="button"
              aria-label={`${t("Slide")} ${slide + 1}`}
              aria-current={slide === current}
              onClick={() => setCurrent(slide)}
              className={cn(
                "size-2 cursor-pointer rounded-full transition-colors",
                slide === current ? "bg-white" : "bg-neutral-8",
              )}
            />
          ))}
        </div>
      )}
    </div>
  );
}
