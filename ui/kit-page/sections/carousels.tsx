/*
 * Shows a looping carousel with one slide for each word of a list, along with its arrows and dots.
 */
import {
  Carousel,
  CarouselContent,
  CarouselDots,
  CarouselItem,
  CarouselNext,
  CarouselPrevious,
} from "../../carousel.tsx";

/**
 * The words are the keys of the slides too, so no two may be the same.
 */
const slides = ["Write", "Cut", "Caption", "Publish"];

export function Carousels() {
  return (
    <Carousel opts={{ loop: true }} aria-label="Steps" className="mx-auto w-96">
      <CarouselContent>
        {slides.map((slide) => (
          <CarouselItem key={slide}>
            <div className="flex h-48 items-center justify-center rounded-lg bg-neutral-2 text-lg">
              {slide}
            </div>
          </CarouselItem>
        ))}
      </CarouselContent>
      <CarouselPrevious />
      <CarouselNext />
      <CarouselDots className="mt-4" />
    </Carousel>
  );
}
