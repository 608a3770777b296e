/**
 * Works out a multi-select's next selection and the state of its Select All row from the options
 * and the chosen values alone, without changing either array.
 */
export interface MultiSelectOption {
  label: string;
  value: string;
  disabled?: boolean;
}

/** The selection after a press on one option, or nothing when the limit forbids it. */
export function toggleChoice(
  options: readonly MultiSelectOption[],
  chosen: readonly string[],
  pressed: string,
  limit?: number,
): string[] | undefined {
  const remaining = chosen.filter((value) => options.some((option) => option.value === value));
  // Before the limit check, so that a chosen value can be released when the limit is reached.
  if (chosen.includes(pressed)) return remaining.filter((value) => value !== pressed);
  if (limit !== undefined && remaining.length >= limit) return undefined;
  return [...remaining, pressed];
}

export function selectAllState(
  options: readonly MultiSelectOption[],
  chosen: readonly string[],
): boolean | "indeterminate" {
  // All of four options plus one lost value makes 5 against 4, hence "indeterminate".
  const isComplete =
    chosen.length === options.length && options.every(({ value }) => chosen.includes(value));
  return isComplete || (chosen.length > 0 && "indeterminate");
}
