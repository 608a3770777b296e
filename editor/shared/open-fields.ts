import { useEffect, useEffectEvent } from "react";

interface OpenField {
  /** Keeps what is written, and closes the field. */
  confirm: () => void;
  /** Keeps what is written so far, while the user types on. */
  keep?: () => void;
}

const openFields = new Set<OpenField>();

/** Has the field confirmed by `confirmOpenFields` for as long as it is shown. */
export function useOpenField(confirm: () => void, keep?: () => void): void {
  const run = useEffectEvent((what: keyof OpenField) => ({ confirm, keep })[what]?.());
  useEffect(() => {
    const field = { confirm: () => run("confirm"), keep: () => run("keep") };
    openFields.add(field);
    return () => void openFields.delete(field);
  }, []);
}

/** Keeps what has been written so far, for a save while the user types on. */
export function keepOpenFields(): void {
  for (const { keep } of openFields) keep?.();
}

/** Keeps what is being written anywhere in the editor, as a press beside each field would. */
export function confirmOpenFields(): void {
  for (const { confirm } of openFields) confirm();
  // Plain fields count when they are left.
  if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
}
