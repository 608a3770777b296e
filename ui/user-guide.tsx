import {
  type ComponentProps,
  type FocusEvent,
  type KeyboardEvent,
  type Ref,
  useImperativeHandle,
  useRef,
  useState,
} from "react";
import { useTranslation } from "#i18n";
import { Button } from "./button.tsx";
import { cn } from "./cn.ts";
import { Tooltip, TooltipContent, TooltipTrigger } from "./tooltip.tsx";
import { type GuideStep, userGuideManager } from "./user-guide-manager.ts";

/** Offered again every time: it only says where the tutorial can be found. */
const NEVER_RECORDED = "operation_on_close_btn";

export type UserGuideHandle = { openTooltip(): void };

type UserGuideTooltipProps = Omit<ComponentProps<typeof TooltipContent>, "ref"> & {
  userGuideKey: string;
  enabled: boolean;
  /** Used instead of the stored guide of the key. */
  contentConfig?: GuideStep[];
  defaultOpen?: boolean;
  ref?: Ref<UserGuideHandle>;
};

/** Explains its child in one or more steps until the user has seen them all. */
export function UserGuideTooltip({
  userGuideKey,
  enabled,
  contentConfig,
  defaultOpen = false,
  ref,
  className,
  children,
  ...props
}: UserGuideTooltipProps) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(defaultOpen);
  const [position, setPosition] = useState(0);
  const keyboard = useKeyboardPath();
  useImperativeHandle(ref, () => ({ openTooltip: () => setOpen(true) }), []);

  const steps = contentConfig ?? userGuideManager.hoverGuideConfig[userGuideKey] ?? [];
  const step = steps[position];
  const isLast = position === steps.length - 1;
  const offered =
    enabled && step !== undefined && !userGuideManager.getGuideActivateStatus(userGuideKey);

  const close = () => {
    keyboard.goBack();
    setOpen(false);
  };
  const finish = () => {
    if (userGuideKey !== NEVER_RECORDED) userGuideManager.recordActivatedGuide(userGuideKey);
    close();
  };
  const follow = (wanted: boolean) => {
    if (!offered) return;
    if (wanted) setOpen(true);
    else if (steps.length === 1) finish();
    else close();
  };

  // The child keeps its place in the tree, and so its state and focus, when the guide ends.
  return (
    <Tooltip delayDuration={300} open={offered && open} onOpenChange={follow}>
      <TooltipTrigger asChild {...keyboard.target}>
        {children}
      </TooltipTrigger>
      {offered && (
        <TooltipContent
          // Read out instead of the content, which the primitive would otherwise draw twice.
          aria-label={step.desc.map((line) => t(line)).join(" ")}
          className={cn(
            "dark flex max-w-88 flex-col gap-2 text-wrap border bg-neutral-3 p-4 text-white shadow-lg",
            className,
          )}
          {...props}
        >
          {step.media && (
            <video
              className="h-45 w-80 rounded-md object-cover"
              src={step.media}
              preload="auto"
              autoPlay
              loop
              muted
              playsInline
            />
          )}
          <div aria-live="polite" className="flex flex-col gap-2">
            {step.desc.map((line) => (
              <p key={line}>{t(line)}</p>
            ))}
          </div>
          {steps.length > 1 && (
            <div className="flex items-center justify-between pt-1 text-foreground-secondary">
              {position + 1}/{steps.length}
              <Button
                {...keyboard.button}
                variant="primary"
                size="sm"
                onClick={(event) => {
                  event.stopPropagation();
                  if (isLast) finish();
                  else setPosition(position + 1);
                }}
              >
                {isLast ? t("Try it now!") : t("Next")}
              </Button>
            </div>
          )}
        </TooltipContent>
      )}
    </Tooltip>
  );
}

/**
 * Leads the keyboard from the guide's child to its button and back. The button lies at the end of the
 * page, where Tab alone would come to it last.
 */
function useKeyboardPath() {
  const target = useRef<HTMLButtonElement>(null);
  const button = useRef<HTMLButtonElement>(null);

  /** A move between the two neither opens nor closes the guide. */
  const keepOpen = (event: FocusEvent) => {
    if (button.current?.contains(event.relatedTarget)) event.preventDefault();
  };

  return {
    target: {
      ref: target,
      onFocus: keepOpen,
      onBlur: keepOpen,
      onKeyDown(event: KeyboardEvent) {
        if (event.key !== "Tab" || event.shiftKey || !button.current) return;
        event.preventDefault();
        button.current.focus();
      },
    },
    button: {
      ref: button,
      onKeyDown(event: KeyboardEvent) {
        if (event.key !== "Tab") return;
        target.current?.focus();
        // Forwards, the browser goes on from there to what follows the child.
        if (event.shiftKey) event.preventDefault();
      },
    },
    /** Before the button goes away. */
    goBack() {
      if (button.current && button.current === document.activeElement) target.current?.focus();
    },
  };
}
