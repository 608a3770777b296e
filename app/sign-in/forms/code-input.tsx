import { type ClipboardEvent, type ComponentProps, useEffect, useState } from "react";
import { RE_SEND_INTERVAL } from "#app/contract";
import { useTranslation } from "#i18n";
import { Button, cn, inputVariants } from "#ui";

interface CodeInputProps extends Omit<ComponentProps<"input">, "onChange"> {
  /** Number of digits. */
  len?: number;
  /** When the send was, in milliseconds since 1970, that another one must wait for; 0 or less: none. */
  resendCountdownPoint?: number;
  onChangeProp?: (code: string) => void;
  resend?: () => void;
}

/** The field for a mailed code, with the button that has another one mailed. */
export function CodeInput({
  len = 6,
  resendCountdownPoint = -1,
  onChangeProp,
  resend,
  className,
  ...rest
}: CodeInputProps) {
  const { t } = useTranslation();
  const [timeLeft, setTimeLeft] = useTimeLeft(resendCountdownPoint);
  const take = (field: HTMLInputElement) => {
    field.value = digitsOf(field.value).slice(0, len);
    onChangeProp?.(field.value);
  };
  const paste = (event: ClipboardEvent<HTMLInputElement>) => {
    // The browser would cut the text to the field's length with the blanks around the code.
    event.preventDefault();
    const { currentTarget: field, clipboardData } = event;
    const { selectionStart, selectionEnd } = field;
    const digits = digitsOf(clipboardData.getData("text"));
    field.setRangeText(digits, selectionStart ?? 0, selectionEnd ?? field.value.length, "end");
    take(field);
  };
  return (
    <div className="relative">
      <input
        {...rest}
        type="text"
        inputMode="numeric"
        pattern="[0-9]*"
        maxLength={len}
        autoComplete="new-password"
        onChange={({ target }) => take(target)}
        onPaste={paste}
        className={cn(
          inputVariants(),
          "h-10 pr-28 not-placeholder-shown:tracking-[0.4em]",
          className,
        )}
      />
      <span className="absolute inset-y-0 right-1 flex items-center text-foreground-tertiary text-sm">
        <span aria-hidden="true" className="text-neutral-6">
          |
        </span>
        <Button
          type="button"
          variant="link"
          size="text"
          disabled={timeLeft > 0}
          onClick={() => {
            setTimeLeft(RE_SEND_INTERVAL);
            resend?.();
          }}
          className="min-w-16 tabular-nums"
        >
          {timeLeft > 0 ? `(${Math.ceil(timeLeft / 1000)}s)` : t("Resend")}
        </Button>
      </span>
    </div>
  );
}

const digitsOf = (text: string) => text.replace(/\D/g, "");

function useTimeLeft(since: number) {
  const [timeLeft, setTimeLeft] = useState(RE_SEND_INTERVAL);
  useEffect(() => {
    setTimeLeft(since > 0 ? RE_SEND_INTERVAL : 0);
    if (since <= 0) return;
    const timer = setInterval(() => {
      const isOver = Date.now() - since > RE_SEND_INTERVAL;
      if (isOver) clearInterval(timer);
      setTimeLeft((left) => (isOver ? 0 : Math.max(0, left - 1000)));
    }, 1000);
    return () => clearInterval(timer);
  }, [since]);
  return [timeLeft, setTimeLeft] as const;
}
