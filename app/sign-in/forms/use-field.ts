import { type ReactNode, useId, useState } from "react";
import type { Checked } from "./validated-input.tsx";

interface FieldRules {
  maxLength: number;
  /** Shown when more is typed than fits. */
  limitTip?: string;
  /** Shown when the field is left with an invalid value. */
  invalidTip: string;
  isInvalid(value: string): boolean;
  /** What is kept of a typed text. */
  clean?(typed: string): string;
}

/** One text of a form with the tip below it. */
export function useField({
  maxLength,
  limitTip,
  invalidTip,
  isInvalid,
  clean = (typed) => typed,
}: FieldRules) {
  const [value, setValue] = useState("");
  const [tip, setTip] = useState<ReactNode>("");
  const tipId = useId();
  /** Whoever goes to the link leaves the field, and must find it. */
  const hasLink = typeof tip !== "string";

  const check = (checked = value) => {
    const invalid = isInvalid(checked);
    if (!invalid && !hasLink) setTip("");
    return invalid;
  };

  /** Says what is wrong with a typed value, also when another field or Enter has brought it up. */
  const explain = () => {
    if (value !== "" && isInvalid(value)) setTip(invalidTip);
  };

  return {
    value,
    setValue,
    tip,
    tipId,
    setTip,
    isInvalid: isInvalid(value),
    /** Tells whether the value is invalid, and clears the tip when it isn't. */
    check,
    explain,
    inputProps: {
      value,
      maxLength,
      "aria-invalid": tip !== "",
      "aria-describedby": tipId,
      onBeforeInput: () => {
        if (limitTip && value.length >= maxLength) setTip(limitTip);
      },
      onChange: ({ target }: { target: { value: string } }) => {
        if (tip === limitTip || hasLink) setTip("");
        setValue(clean(target.value));
      },
      onBlur: () => {
        // Whoever looks up the code in another window hasn't left the field.
        if (document.hasFocus() && isInvalid(value)) setTip(invalidTip);
      },
      checkInvalid: (checked: Checked) => {
        if (checked !== "") return check(clean(checked.target.value));
        explain();
        return check();
      },
    },
  };
}

/** No password holds Chinese characters or full-width signs; they slip in with an input method. */
export function withoutChinese(typed: string): string {
  return typed.replace(/[\u4e00-\u9fa5\u3000-\u303f\uff00-\uffef]/g, "");
}

export type Field = ReturnType<typeof useField>;
