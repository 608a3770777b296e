import { cva, type VariantProps } from "class-variance-authority";
import type { ChangeEvent, ComponentProps, FocusEvent } from "react";
import { cn } from "./cn.ts";
import { useFollowedValue } from "./followed-value.ts";

// Without the browser's own arrows of a number field, which would cover a unit at its end.
export const inputVariants = cva(
  "w-full min-w-0 rounded-md border border-input text-foreground outline-none transition-colors placeholder:text-muted-foreground disabled:cursor-not-allowed disabled:opacity-50 aria-invalid:border-negative [&::-webkit-inner-spin-button]:appearance-none",
  {
    variants: {
      variant: {
        default:
          "bg-background focus:border-brand-active focus:ring-1 focus:ring-brand-active enabled:hover:not-focus:not-aria-invalid:border-brand-hover enabled:group-hover:not-focus:not-aria-invalid:border-brand-hover aria-invalid:focus:ring-negative",
        quiet:
          "bg-transparent enabled:focus:bg-hover enabled:hover:bg-hover focus:ring-1 focus:ring-ring",
      },
      size: {
        default: "h-9 px-3 text-base md:text-sm",
        lg: "h-14 px-4 text-base",
      },
    },
    defaultVariants: { variant: "default", size: "default" },
  },
);

export interface InputProps
  extends Omit<ComponentProps<"input">, "size" | "defaultValue">,
    VariantProps<typeof inputVariants> {
  /** Shows the length of the text beside `maxLength`. */
  showCount?: boolean;
}

const clamp = (value: number, min: number | string = -Infinity, max: number | string = Infinity) =>
  Math.min(Math.max(value, Number(min)), Number(max));

/**
 * A text field. Its children stand in its frame, after the text; a unit, for example. A form hands it
 * the text as `value`: what a form library writes into the element is gone after the next render.
 */
export function Input({
  type,
  showCount = false,
  size,
  variant,
  value,
  onBlur,
  onChange,
  className,
  children,
  ...rest
}: InputProps) {
  const { maxLength, min, max } = rest;
  const [text, showText] = useFollowedValue(value ?? "");

  const change = (event: ChangeEvent<HTMLInputElement>) => {
    showText(event.target.value);
    onChange?.(event);
  };

  /** A number is brought within its limits and reported once more. */
  const leave = (event: FocusEvent<HTMLInputElement>) => {
    if (type === "number") {
      const number = Number.parseFloat(String(value));
      if (Number.isNaN(number)) return;
      event.target.value = String(clamp(number, min, max));
      change(event);
    }
    onBlur?.(event);
  };

  return (
    <div className="relative w-full">
      <input
        {...rest}
        type={type}
        value={text}
        onChange={change}
        onBlur={leave}
        className={cn(
          inputVariants({ variant, size }),
          showCount && maxLength !== undefined && "pr-16",
          className,
        )}
      />
      {showCount && maxLength !== undefined && (
        <TextCount
          text={text}
          maxLength={maxLength}
          className="absolute top-1/2 right-3 -translate-y-1/2"
        />
      )}
      {children}
    </div>
  );
}

interface TextCountProps {
  text: InputProps["value"];
  maxLength: number;
  className: string;
}

export function TextCount({ text, maxLength, className }: TextCountProps) {
  const { length } = String(text);
  return (
    <span
      className={cn(
        "pointer-events-none text-foreground-tertiary text-xs tabular-nums",
        length > maxLength && "text-destructive",
        className,
      )}
    >
      {length}/{maxLength}
    </span>
  );
}
