import { type KeyboardEvent, useState } from "react";
import { useTranslation } from "#i18n";
import { Button } from "./button.tsx";
import { cn } from "./cn.ts";
import { Input, type InputProps } from "./input.tsx";

interface InputWithButtonProps extends Omit<InputProps, "variant" | "onClick" | "value"> {
  /** "add" shows the button; without it, Enter alone hands the text over. */
  variant?: "add";
  value?: string;
  /** Receives the text; the field is empty afterwards. */
  onClick?: (text: string) => void;
}

export function InputWithButton({
  variant,
  value,
  onClick,
  onChange,
  onKeyDown,
  className,
  ...rest
}: InputWithButtonProps) {
  const { t } = useTranslation();
  const [text, setText] = useState(value ?? "");
  const [lastValue, setLastValue] = useState(value);
  if (value !== lastValue) {
    setLastValue(value);
    if (value !== undefined) setText(value);
  }

  const submit = () => {
    if (!text) return;
    onClick?.(text);
    setText("");
  };

  const pressKey = (event: KeyboardEvent<HTMLInputElement>) => {
    // The page's shortcuts stay quiet while the user types.
    event.stopPropagation();
    onKeyDown?.(event);
    // Enter that ends the composition of a character submits nothing.
    if (event.key !== "Enter" || event.nativeEvent.isComposing) return;
    event.preventDefault();
    submit();
  };

  return (
    <div className={cn("flex w-full items-center gap-2", className)}>
      <Input
        {...rest}
        variant="quiet"
        value={text}
        onChange={(event) => {
          setText(event.target.value);
          onChange?.(event);
        }}
        onKeyDown={pressKey}
      />
      {variant === "add" && (
        <Button type="button" disabled={rest.disabled} className="min-w-14.5 px-2" onClick={submit}>
          {t("Add")}
        </Button>
      )}
    </div>
  );
}
