/** An object as JSON, anything else in its text form, as is what JSON refuses (a big integer, a cycle). */
export function textOf(value: unknown): string {
  try {
    if (typeof value === "object") return JSON.stringify(value);
  } catch {
    // Its text form has to do.
  }
  try {
    return String(value);
  } catch {
    return Object.prototype.toString.call(value);
  }
}
