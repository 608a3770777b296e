import { type KeyboardEvent, useRef, useState } from "react";
import { useTranslation } from "#i18n";
import { Button, cn, Input, QIconComponent } from "#ui";
import { useOpenField } from "./open-fields.ts";
import { useClickOutside } from "./use-click-outside.ts";

/** From this length on a further key press is reported. */
const OVERFLOW_LENGTH = 30;

interface WordInputProps {
  defaultValue?: string;
  maxLength?: number;
  className?: string;
  onConfirm: (text: string) => void;
  onCancel: () => void;
  onInputChange?: (text: string) => void;
  onBeforeOverFlow?: () => void;
}

/** A short text, edited in its place. A press beside it keeps what was written. */
export function WordInput({
  defaultValue = "",
  maxLength,
  className,
  onConfirm,
  onCancel,
  onInputChange,
  onBeforeOverFlow,
}: WordInputProps) {
  const { t } = useTranslation();
  const [text, setText] = useState(defaultValue);
  const box = useRef<HTMLDivElement>(null);

  const leave = () => {
    if (text.trim()) onConfirm(text);
    else onCancel();
  };
  useClickOutside(box, leave);
  useOpenField(leave);

  const takeKey = (press: KeyboardEvent) => {
    press.stopPropagation();
    // Of a word that is still being composed, as in Chinese, these keys belong to the input method.
    if (press.nativeEvent.isComposing) return;
    if (press.key === "Enter") onConfirm(text);
    else if (press.key === "Escape") onCancel();
    else if (text.length >= OVERFLOW_LENGTH) onBeforeOverFlow?.();
  };

  return (
    <div ref={box} className={cn("relative", className)}>
      <Input
        autoFocus
        value={text}
        maxLength={maxLength}
        placeholder={t("Enter word")}
        aria-label={t("Enter word")}
        className="pr-16"
        onChange={({ target }) => {
          setText(target.value);
          onInputChange?.(target.value);
        }}
        onKeyDown={takeKey}
      />
      <div className="absolute inset-y-0 right-1.5 flex items-center gap-0.5">
        <Button
          variant="icon"
          size="chevron"
          aria-label={t("Confirm")}
          onClick={() => onConfirm(text)}
        >
          <QIconComponent name="lumora_common_system_tick" size={14} />
        </Button>
        <Button variant="icon" size="chevron" aria-label={t("Cancel")} onClick={onCancel}>
          <QIconComponent name="lumora_common_system_close" size={14} />
        </Button>
      </div>
    </div>
  );
}
