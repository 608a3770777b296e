/**
 * One key in the query of an address. Everything else stays as it is written: a signed address is
 * only good to the letter.
 */

/** The value of the first such key, decoded; nothing when there is none. */
export function getQuery(address: string, key: string): string | undefined {
  const entry = splitAddress(address).query.find((entry) => keyOf(entry) === key);
  if (entry === undefined) return undefined;
  const value = entry.slice(keyOf(entry).length + 1);
  try {
    return decodeURIComponent(value.replaceAll("+", " "));
  } catch {
    return value;
  }
}

/** Changes the key where it stands, or adds it at the end. */
export function setQuery(address: string, key: string, value: string | number): string {
  const { path, query, fragment } = splitAddress(address);
  const entry = `${key}=${encodeURIComponent(value)}`;
  const index = query.findIndex((entry) => keyOf(entry) === key);
  if (index < 0) query.push(entry);
  else query[index] = entry;
  return `${path}?${query.join("&")}${fragment}`;
}

function splitAddress(address: string): { path: string; query: string[]; fragment: string } {
  const [, path = "", query, fragment = ""] = /^([^?#]*)(?:\?([^#]*))?(#.*)?$/s.exec(address) ?? [];
  return { path, query: query ? query.split("&") : [], fragment };
}

function keyOf(entry: string): string {
  return entry.split("=", 1)[0] ?? "";
}
