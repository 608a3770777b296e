/*
 * Draws a text box that can also count its text, fade it at the edges and colour quoted passages.
 * A textarea cannot colour parts of its text, so a layer beneath draws the same text in colour
 * while the letters of the box itself are transparent and only its caret shows. Both must
 * therefore agree in line breaks and scroll position, or the caret would stand beside the wrong
 * letter.
 */
import {
  type ChangeEvent,
  type ComponentProps,
  type UIEvent,
  useCallback,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { cn } from "./cn.ts";
import { useFollowedValue } from "./followed-value.ts";
import { TextCount } from "./input.tsx";

/**
 * `defaultValue` and `children` are left out because the text comes in through `value` alone.
 */
interface TextareaProps extends Omit<ComponentProps<"textarea">, "defaultValue" | "children"> {
  /** Shows the length of the text beside `maxLength`. */
  showCount?: boolean;
  /** Fades the text out at an edge beyond which there is more. */
  useScrollMask?: boolean;
  /** Colours every passage in double quotes. */
  highlightDoubleQuoted?: boolean;
}

// The box and the layer below it must break their lines alike.
const textLayout =
  "min-h-15 w-full whitespace-pre-wrap break-words rounded-md border px-3 py-2 text-base md:text-sm";
const scrollMask =
  "pointer-events-none absolute inset-x-px h-1/5 rounded-md from-background to-transparent opacity-0 transition-opacity duration-300";

export function Textarea({
  showCount = false,
  useScrollMask = false,
  highlightDoubleQuoted = false,
  value,
  onChange,
  onScroll,
  className,
  ref,
  ...rest
}: TextareaProps) {
  const { maxLength } = rest;
  const [text, showText] = useFollowedValue(value ?? "");
  const [canScroll, setCanScroll] = useState({ up: false, down: false });
  const box = useRef<HTMLTextAreaElement>(null);
  const layer = useRef<HTMLDivElement>(null);
  // The component needs the element for its own measuring, so the caller's `ref` cannot go on the
  // textarea directly and receives the same element from here.
  useImperativeHandle<HTMLTextAreaElement | null, HTMLTextAreaElement | null>(
    ref,
    () => box.current,
    [],
  );

  // Runs at every scroll and, through the layout effect, after a change of text and before the
  // browser paints, so the layer does not lag behind the box.
  const followScroll = useCallback(() => {
    if (!box.current) return;
    const { scrollTop, clientHeight, scrollHeight } = box.current;
    if (layer.current) layer.current.scrollTop = scrollTop;
    if (!useScrollMask) return;
    // The slack of one pixel matters at the lower edge: a `scrollTop` of 99.5 with a height of 100
    // and a content of 200 gives 199.5, which is not below 199, so the end counts as reached.
    const up = scrollTop > 0;
    // Scroll positions are fractions on a scaled display.
    const down = scrollTop + clientHeight < scrollHeight - 1;
    // Giving back the same object spares a render for each scroll event that changes neither edge.
    setCanScroll((last) => (last.up === up && last.down === down ? last : { up, down }));
  }, [useScrollMask]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new text moves the scroll limits
  useLayoutEffect(followScroll, [followScroll, text]);

  // The newline after the coloured text keeps a last empty line in the layer, which would
  // otherwise be shorter than the box and could not scroll as far. Both reserve a scrollbar
  // gutter, so that a scrollbar in the box does not make its lines narrower than the layer's.
  return (
    <div className="relative w-full">
      {highlightDoubleQuoted && (
        <div
          ref={layer}
          aria-hidden="true"
          className={cn(
            textLayout,
            "bg-background text-foreground",
            className,
            "pointer-events-none absolute inset-0 select-none overflow-hidden border-transparent [scrollbar-gutter:stable]",
          )}
        >
          {colourQuotes(String(text))}
          {"\n"}
        </div>
      )}
      <textarea
        {...rest}
        ref={box}
        value={text}
        onChange={(event: ChangeEvent<HTMLTextAreaElement>) => {
          showText(event.target.value);
          onChange?.(event);
        }}
        onScroll={(event: UIEvent<HTMLTextAreaElement>) => {
          followScroll();
          onScroll?.(event);
        }}
        className={cn(
          textLayout,
          "relative block resize-none border-input bg-background outline-none transition-colors placeholder:text-muted-foreground focus:border-brand-active focus:ring-1 focus:ring-brand-active disabled:cursor-not-allowed disabled:opacity-50 aria-invalid:border-negative aria-invalid:focus:ring-negative enabled:hover:not-focus:not-aria-invalid:border-brand-hover",
          className,
          highlightDoubleQuoted &&
            "bg-transparent text-transparent caret-foreground [scrollbar-gutter:stable]",
        )}
      />
      {useScrollMask && (
        <>
          <div className={cn(scrollMask, "top-px bg-linear-to-b", canScroll.up && "opacity-100")} />
          <div
            className={cn(scrollMask, "bottom-px bg-linear-to-t", canScroll.down && "opacity-100")}
          />
        </>
      )}
      {showCount && maxLength !== undefined && (
        <TextCount text={text} maxLength={maxLength} className="absolute right-0 -bottom-6" />
      )}
    </div>
  );
}

/** Each passage ends at the next quote of its kind on the same line. */
function colourQuotes(text: string) {
  // The capturing group makes `split` keep the quotes, at the odd places: `say "hi" now` becomes
  // `say `, `"hi"` and ` now`. A text that begins with a quote gets an empty first passage, so the
  // rule still holds. A quote that is never closed stays plain.
  return text.split(/(".*?"|“.*?”)/).map((passage, index) =>
    index % 2 === 0 ? (
      passage
    ) : (
      // biome-ignore lint/suspicious/noArrayIndexKey: a passage has no identity but its place
      <span key={index} className="text-brand">
        {passage}
      </span>
    ),
  );
}
