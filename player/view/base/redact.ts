import { maskAddresses } from "#telemetry";

const HIDDEN = "***";

/** The credentials among a page's business data: `secretId`, `secret_key` and so on. */
export function isSecretField(name: string): boolean {
  return /^secret(id|key)$/i.test(name.replace(/[_-]/g, ""));
}

/** A copy for the log, without the secrets that a page hands to its player. */
export function redact(value: unknown): unknown {
  if (typeof value === "string") return maskAddresses(value);
  if (Array.isArray(value)) return value.map(redact);
  if (!isPlainRecord(value)) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, field]) => {
      if (isSecretField(name)) return [name, HIDDEN];
      return [name, name === "headers" ? hideValues(field) : redact(field)];
    }),
  );
}

/** Of request headers, which come as a record or as a list of names and values. */
function hideValues(headers: unknown): unknown {
  if (Array.isArray(headers))
    return headers.map((entry) => (isPlainRecord(entry) ? { ...entry, value: HIDDEN } : HIDDEN));
  if (!isPlainRecord(headers)) return headers === undefined ? undefined : HIDDEN;
  return Object.fromEntries(Object.keys(headers).map((name) => [name, HIDDEN]));
}

/** Elements, loggers and the like hold no settings, and may lead round in circles. */
function isPlainRecord(value: unknown): value is Record<string, unknown> {
  if (typeof value !== "object" || value === null) return false;
  const prototype = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}
