/*
 * Draws a pulsing block where content is still to come. Without a variant it is a plain div around
 * its children; the image variant lays the pulse over an img in a box of given size and takes it
 * away once the img reports its load. An image variant that is put together wrongly draws nothing
 * and logs an error instead.
 */
import {
  type ComponentProps,
  cloneElement,
  isValidElement,
  type ReactElement,
  useEffect,
  useState,
} from "react";
import { cn } from "./cn.ts";

interface SkeletonProps extends ComponentProps<"div"> {
  /** "image" covers its only child, an image, until that has loaded. */
  variant?: "image";
  height?: number | string;
  width?: number | string;
}

const pulse = "animate-pulse rounded-md bg-linear-to-r from-neutral-3 to-neutral-4";

/** Holds the place of something that is still loading. */
export function Skeleton({ variant, className, children, height, width, ...rest }: SkeletonProps) {
  if (variant !== "image") {
    return (
      <div {...rest} className={cn(pulse, className)}>
        {children}
      </div>
    );
  }
  if (!isValidElement<ComponentProps<"img">>(children) || children.type !== "img") {
    return <Misuse message="Image skeleton must contain an img element as children" />;
  }
  // Refuses 0 and an empty string as well as a missing size.
  if (!height || !width) {
    return <Misuse message="Image skeleton must have height and width props" />;
  }
  return (
    <div
      {...rest}
      className={cn("relative overflow-hidden", className)}
      style={{ ...rest.style, height, width }}
    >
      <LoadingImage image={children} />
    </div>
  );
}

/**
 * The effect depends on the message, so further renders with the same one do not log again.
 */
function Misuse({ message }: { message: string }) {
  useEffect(() => console.error(message), [message]);
  return null;
}

function LoadingImage({ image }: { image: ReactElement<ComponentProps<"img">> }) {
  const [isLoaded, setLoaded] = useState(false);
  const { style, onLoad, onError } = image.props;
  return (
    <>
      {!isLoaded && <div className={cn(pulse, "absolute inset-0")} />}
      {cloneElement(image, {
        style: {
          ...style,
          visibility: isLoaded ? "visible" : "hidden",
          width: "100%",
          height: "100%",
          objectFit: "cover",
        },
        // This handler replaces the one on the caller's image, so it has to call that one itself.
        onLoad: (event) => {
          setLoaded(true);
          onLoad?.(event);
        },
        // The state is left alone here, so a failed image stays hidden and the pulse stays in its
        // place.
        onError: (event) => {
          console.error("Image failed to load");
          onError?.(event);
        },
      })}
    </>
  );
}
