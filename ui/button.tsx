/*
 * Draws a button, or passes its look and behaviour to a single child through Radix's Slot. Variant
 * and size become classes in buttonVariants, and cn joins them with the caller's className.
 * Loading and disabled are folded into one flag, which drives the native attribute and, for a
 * child, a click guard. The label goes through decorate on either path, so a spinner or an inner
 * face appears inside a link just as inside a button.
 */
import { cva, type VariantProps } from "class-variance-authority";
import { LoaderCircle } from "lucide-react";
import { Slot } from "radix-ui";
import {
  type ComponentProps,
  cloneElement,
  isValidElement,
  type KeyboardEvent,
  type MouseEvent,
  type PropsWithChildren,
  type ReactNode,
} from "react";
import { cn } from "./cn.ts";

/**
 * Shared by the outline and rounded variants, which differ only in their corners.
 */
const outlined =
  "border bg-accent shadow-sm hover:bg-background hover:text-accent-foreground disabled:bg-neutral-2";

/**
 * The disabled: classes match form controls only, so the aria-disabled: ones beside them dim a
 * link that stands in for the button.
 */
export const buttonVariants = cva(
  "inline-flex shrink-0 cursor-pointer select-none items-center justify-center gap-2 whitespace-nowrap rounded-md font-normal text-sm transition-colors disabled:cursor-not-allowed disabled:text-foreground-tertiary aria-disabled:cursor-not-allowed aria-disabled:opacity-50 [&_svg]:pointer-events-none [&_svg]:size-4 [&_svg]:shrink-0",
  {
    variants: {
      variant: {
        default: "bg-neutral-4 hover:bg-neutral-5 disabled:bg-neutral-3",
        destructive:
          "bg-negative-fill text-white hover:bg-negative-fill-hover disabled:bg-negative-fill-disabled disabled:text-negative",
        primary:
          "bg-brand text-brand-foreground hover:bg-brand-hover disabled:bg-neutral-3 disabled:text-violet-9",
        brand:
          "group/brand bg-brand-gradient text-brand-foreground text-lg shadow-lg disabled:text-brand-foreground disabled:opacity-50 aria-busy:px-4 aria-busy:opacity-80",
        gradient:
          "bg-brand-gradient text-brand-foreground transition-opacity hover:opacity-90 disabled:text-brand-foreground disabled:opacity-50 aria-busy:opacity-80",
        hollow:
          "bg-background outline-2 outline-border outline-offset-2 hover:bg-hover focus-visible:outline-brand disabled:bg-background",
        normal: "rounded-sm bg-neutral-4 hover:bg-neutral-5 disabled:bg-neutral-3",
        link: "text-brand hover:opacity-80 disabled:opacity-100",
        icon: "aspect-square text-foreground hover:bg-hover active:bg-active disabled:bg-transparent disabled:text-foreground-disabled",
        ghost: "hover:bg-active disabled:bg-transparent",
        toggle: "hover:bg-hover disabled:bg-transparent",
        outline: outlined,
        secondary:
          "bg-secondary text-secondary-foreground shadow-sm hover:bg-secondary/80 disabled:bg-secondary",
        close: "text-neutral-9 hover:text-foreground",
        rounded: `rounded-full ${outlined}`,
      },
      size: {
        default: "h-9 px-4",
        sm: "h-6 px-2 text-xs",
        lg: "h-10 px-6",
        icon: "size-9",
        "icon-text": "h-6 px-1",
        text: "h-auto px-2 py-1",
        none: "",
        chevron: "size-6",
        close: "size-6",
        rounded: "size-7",
      },
    },
    // The rim around the inner face, whatever the size's own margins.
    compoundVariants: [{ variant: "brand", className: "p-0.5" }],
    defaultVariants: { variant: "default", size: "default" },
  },
);

export type ButtonLook = VariantProps<typeof buttonVariants>;

export interface ButtonProps extends ComponentProps<"button">, ButtonLook {
  /** Shows a spinner and refuses every press. */
  loading?: boolean;
  /** Renders the single child, looking and acting like this button, in its place. */
  asChild?: boolean;
}

/**
 * A size left out is undefined and not in this set, so a loading button of default size keeps its
 * label visible beside the spinner.
 */
const squareSizes = new Set<ButtonLook["size"]>(["icon", "chevron", "close", "rounded"]);

/**
 * Runs in the capture phase, before the click reaches the element's own handlers. Preventing the
 * default keeps a link from being followed; stopping the event keeps onClick from running, and
 * both are needed.
 */
function refuse(event: MouseEvent) {
  event.preventDefault();
  event.stopPropagation();
}

export function Button({
  variant,
  size,
  loading = false,
  asChild = false,
  disabled = false,
  className,
  children,
  onKeyDown,
  ...rest
}: ButtonProps) {
  // Takes the label alone rather than the whole child, because with asChild the child's element
  // has to stay the outermost one and only its content is replaced.
  const decorate = (label: ReactNode) => {
    if (loading) {
      return (
        <>
          <LoaderCircle className="animate-spin" />
          {/* A square button has room for one glyph. */}
          {squareSizes.has(size) ? <span className="sr-only">{label}</span> : label}
        </>
      );
    }
    // Loading has returned by now, so a busy brand button has no inner face. Its own padding is
    // just the p-0.5 rim, which is why the variant adds aria-busy:px-4.
    if (variant !== "brand") return label;
    return (
      <span className="flex size-full items-center justify-center gap-2 rounded-sm bg-background px-4 text-foreground transition-colors duration-300 ease-in-out group-enabled/brand:group-hover/brand:bg-brand-subtle">
        {label}
      </span>
    );
  };

  // The page keeps Space for playback, so it never presses a button. A menu or select whose trigger
  // this is opens by a handler of its own, which leaves prevented events alone.
  const ignoreSpace = (event: KeyboardEvent<HTMLButtonElement>) => {
    // Prevented before the caller's onKeyDown runs, so that handler still hears of Space but finds
    // the event already prevented. Other keys pass through unchanged.
    if (event.key === " ") event.preventDefault();
    onKeyDown?.(event);
  };

  // Loading wins over an explicit disabled={false}: true || false is still true.
  const isDisabled = loading || disabled;
  const Element = asChild ? Slot.Root : "button";
  // The caller's remaining props are spread first, so the attributes below override them. With
  // asChild and disabled, that includes an onClickCapture of the caller's, which refuse replaces.
  return (
    <Element
      {...rest}
      className={cn(buttonVariants({ variant, size }), className)}
      disabled={isDisabled}
      // A child that is a link has no disabled state of its own.
      {...(asChild && isDisabled && { "aria-disabled": true, onClickCapture: refuse })}
      aria-busy={loading || undefined}
      onKeyDown={ignoreSpace}
    >
      {asChild && isValidElement<PropsWithChildren>(children)
        ? cloneElement(children, undefined, decorate(children.props.children))
        : decorate(children)}
    </Element>
  );
}
