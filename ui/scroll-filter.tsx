import { ScrollArea } from "radix-ui";
import {
  type ReactNode,
  type Ref,
  type UIEvent,
  useCallback,
  useEffect,
  useId,
  useImperativeHandle,
  useRef,
  useState,
} from "react";
import { useTranslation } from "#i18n";
import { ChipSentinel } from "./chip-sentinel.tsx";
import { cn } from "./cn.ts";
import { QIconComponent } from "./icon.tsx";
import { Popover, PopoverContent, PopoverTrigger } from "./popover.tsx";
import { ScrollBar } from "./scroll-area.tsx";

type ScrollFilterOption = {
  value: string;
  label: ReactNode;
  /** Once one option has it, only those that have it become chips. */
  visible?: boolean;
};

export type ScrollFilterHandle = { reset(): void };

type ScrollFilterProps = {
  options: ScrollFilterOption[];
  defaultActive?: string;
  /** The value shown as chosen, whatever the user presses. */
  active?: string;
  onSelectChange?: (value: string) => void;
  onScroll?: (event: UIEvent<HTMLDivElement>) => void;
  prevPage?: boolean;
  nextPage?: boolean;
  /** A flag adds the button that lists every option; anything else is drawn after the bar. */
  shortcut?: ReactNode;
  ref?: Ref<ScrollFilterHandle>;
};

const PAGE_WIDTH = 100;

/** A different id for each value, made of letters that need no escape in a selector. */
function chipId(prefix: string, value: string): string {
  const part = value.replace(/[^a-zA-Z0-9]/g, (letter) => `_${letter.charCodeAt(0).toString(36)}_`);
  return `${prefix}-${part}`;
}

function scrollSmoothly(row: HTMLElement, left: number) {
  const calm = matchMedia("(prefers-reduced-motion: reduce)").matches;
  row.scrollTo({ left, behavior: calm ? "instant" : "smooth" });
}

export function ScrollFilter({
  options,
  defaultActive = "",
  active,
  onSelectChange,
  onScroll,
  prevPage = false,
  nextPage = false,
  shortcut,
  ref,
}: ScrollFilterProps) {
  const prefix = useId().replaceAll(":", "-");
  const row = useRef<HTMLDivElement>(null);
  // A record, so that choosing the same value again brings its chip back into view.
  const [chosen, setChosen] = useState({ value: defaultActive });
  if (active !== undefined && active !== chosen.value) setChosen({ value: active });
  const [cutOff, setCutOff] = useState({ first: false, last: false });

  const flagged = options.filter((option) => option.visible);
  const chips = flagged.length > 0 ? flagged : options;

  useEffect(() => {
    const chip = row.current?.querySelector(`#${chipId(prefix, chosen.value)}`);
    if (!row.current || !chip) return;
    const chipBox = chip.getBoundingClientRect();
    const rowBox = row.current.getBoundingClientRect();
    const offCentre = chipBox.left + chipBox.width / 2 - (rowBox.left + rowBox.width / 2);
    scrollSmoothly(row.current, row.current.scrollLeft + offCentre);
  }, [chosen, prefix]);

  const select = (value: string) => {
    setChosen({ value });
    onSelectChange?.(value);
  };
  useImperativeHandle(ref, () => ({
    reset() {
      const option = options.find(({ value }) => value === defaultActive) ?? options[0];
      if (option) select(option.value);
    },
  }));

  const turnPage = (step: number) => {
    if (row.current) scrollSmoothly(row.current, row.current.scrollLeft + step);
  };
  const reportFirst = useCallback(
    (visible: boolean) => setCutOff((last) => ({ ...last, first: !visible })),
    [],
  );
  const reportLast = useCallback(
    (visible: boolean) => setCutOff((last) => ({ ...last, last: !visible })),
    [],
  );

  return (
    <div id={`${prefix}-wrapper`} className="flex items-center">
      <div className="relative min-w-0 flex-1">
        {prevPage && (
          <PageArrow side="left" shown={cutOff.first} onClick={() => turnPage(-PAGE_WIDTH)} />
        )}
        <ScrollArea.Root id={`${prefix}-scroll-container`} className="w-[calc(100%-16px)]">
          <ScrollArea.Viewport ref={row} onScroll={onScroll}>
            <div className="flex w-max gap-3 p-1">
              {chips.map(({ value, label }, index) => (
                <button
                  key={value}
                  id={chipId(prefix, value)}
                  type="button"
                  aria-pressed={value === chosen.value}
                  className="relative h-7 cursor-pointer whitespace-nowrap rounded-full px-3 text-foreground-secondary text-sm transition-colors hover:bg-neutral-3 hover:ring-1 hover:ring-violet-7 aria-pressed:bg-neutral-3 aria-pressed:text-foreground aria-pressed:ring-2 aria-pressed:ring-violet-7"
                  onClick={() => select(value)}
                >
                  {index === 0 && <ChipSentinel root={row} onIntersectionChange={reportFirst} />}
                  {index === chips.length - 1 && (
                    <ChipSentinel root={row} onIntersectionChange={reportLast} />
                  )}
                  {label}
                </button>
              ))}
            </div>
          </ScrollArea.Viewport>
          <ScrollBar orientation="horizontal" />
        </ScrollArea.Root>
        {nextPage && (
          <PageArrow side="right" shown={cutOff.last} onClick={() => turnPage(PAGE_WIDTH)} />
        )}
      </div>
      {typeof shortcut === "boolean" ? (
        <MoreOptions options={options} chosen={chosen.value} onSelect={select} />
      ) : (
        shortcut
      )}
    </div>
  );
}

type PageArrowProps = { side: "left" | "right"; shown: boolean; onClick: () => void };

/** For the mouse only: the keyboard reaches every chip, which the row then brings into view. */
function PageArrow({ side, shown, onClick }: PageArrowProps) {
  return (
    <button
      type="button"
      aria-hidden
      tabIndex={-1}
      className={cn(
        "absolute inset-y-0 z-10 my-auto flex h-9 w-6 cursor-pointer items-center from-50% from-background to-transparent text-foreground-secondary hover:text-foreground",
        side === "left" ? "left-0 bg-linear-to-r" : "right-4 justify-end bg-linear-to-l",
        !shown && "invisible",
      )}
      onClick={onClick}
    >
      <QIconComponent name={`lumora_common_system_arrow${side}_tree`} size={14} />
    </button>
  );
}

type MoreOptionsProps = {
  options: ScrollFilterOption[];
  chosen: string;
  onSelect: (value: string) => void;
};

/** Lists every option, those without a chip too. */
function MoreOptions({ options, chosen, onSelect }: MoreOptionsProps) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  return (
    <Popover open={open} onOpenChange={setOpen}>
      <PopoverTrigger
        aria-label={t("More")}
        className="ml-2 flex size-7 shrink-0 cursor-pointer items-center justify-center rounded-md text-foreground-secondary transition-colors hover:bg-hover hover:text-foreground data-[state=open]:bg-active"
        // It opens the list but never closes it.
        onClick={(event) => open && event.preventDefault()}
      >
        <QIconComponent name="lumora_common_system_more" size={16} />
      </PopoverTrigger>
      <PopoverContent
        align="end"
        className="max-h-[min(50vh,var(--radix-popover-content-available-height))] overflow-y-auto p-1"
      >
        {options.map(({ value, label }) => (
          <button
            key={value}
            type="button"
            aria-pressed={value === chosen}
            className="flex h-8 w-49 cursor-pointer items-center justify-between gap-2 rounded-md px-2 text-sm hover:bg-hover focus-visible:outline-offset-[-2px]"
            onPointerDown={(event) => event.stopPropagation()}
            onClick={() => {
              onSelect(value);
              setOpen(false);
            }}
          >
            <span className="truncate">{label}</span>
            {value === chosen && (
              <QIconComponent
                name="lumora_common_system_tick"
                size={16}
                className="text-foreground-tertiary!"
              />
            )}
          </button>
        ))}
      </PopoverContent>
    </Popover>
  );
}
