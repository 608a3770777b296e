/**
 * Whether this is the thread of a page that nobody sees. Its timers hardly run, and it has no animation
 * frames; those of workers go on.
 */
export function isHiddenPage(): boolean {
  return globalThis.document?.hidden === true;
}
