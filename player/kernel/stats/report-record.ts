/** A report on its way to the caller, by the names that its readers know. */
export type ReportRecord = Record<string, unknown>;

/** Without the fields that have no value. */
export function knownFields(fields: ReportRecord): ReportRecord {
  return Object.fromEntries(
    Object.entries(fields).filter(([, value]) => value !== undefined && value !== null),
  );
}

/** Those whose value is neither 0 nor empty. */
export function filledFields(fields: ReportRecord): ReportRecord {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => Boolean(value)));
}

/** Yes and no, as reports write them. */
export function bit(value: unknown): 0 | 1 {
  return value ? 1 : 0;
}

/** The same, for what may be unknown. */
export function knownBit(value: boolean | undefined): 0 | 1 | undefined {
  return value === undefined ? undefined : bit(value);
}
