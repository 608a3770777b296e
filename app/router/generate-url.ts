import { createPath, parsePath } from "react-router";

/** The path with the current query carried over; where both name a key, the path's own holds. */
export function generateUrl(path: string, query: string): string {
  const target = parsePath(path);
  if (!target.search) return createPath({ ...target, search: query });
  const merged = new URLSearchParams(target.search);
  const own = new Set(merged.keys());
  for (const [key, value] of new URLSearchParams(query)) {
    if (!own.has(key)) merged.append(key, value);
  }
  return createPath({ ...target, search: merged.toString() });
}
