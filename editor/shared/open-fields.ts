import { useEffect, useEffectEvent } from "react";

const confirmations = new Set<() => void>();

/** Has the field confirmed by `confirmOpenFields` for as long as it is shown. */
export function useOpenField(confirm: () => void): void {
  const run = useEffectEvent(confirm);
  useEffect(() => {
    const confirmation = () => run();
    confirmations.add(confirmation);
    return () => void confirmations.delete(confirmation);
  }, []);
}

/** Keeps what is being written anywhere in the editor, as a press beside each field would. */
export function confirmOpenFields(): void {
  for (const confirm of confirmations) confirm();
  // Plain fields count when they are left.
  if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
}
