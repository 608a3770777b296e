export type Fields = Record<string, unknown>;

/** An object with named members; no list. */
export function isRecord(value: unknown): value is Fields {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

/** An own member; what every object inherits, such as "constructor", is none. */
export function ownMember<Value>(
  table: Readonly<Record<string, Value>>,
  name: string,
): Value | undefined {
  return Object.hasOwn(table, name) ? table[name] : undefined;
}

export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** What is left of a value when it is sent. */
export function copyAsJson<Value>(value: Value): Value {
  return JSON.parse(JSON.stringify(value));
}

export function messageOf(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}
