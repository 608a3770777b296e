/**
 * A copy of a draft or a part of it. Messages stay messages, whose absent numbers read 0, and a large
 * draft takes a fraction of the time of `structuredClone`.
 */
export function deepCopy<Value>(value: Value): Value {
  if (typeof value !== "object" || value === null) return value;
  const copy = Array.isArray(value) ? [] : Object.create(Object.getPrototypeOf(value));
  // Messages inherit their defaults; only what they hold themselves is copied.
  for (const key in value) {
    if (Object.hasOwn(value, key)) copy[key] = deepCopy(value[key]);
  }
  return copy;
}
