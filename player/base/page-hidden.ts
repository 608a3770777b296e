/** Older browsers have the flag under names of their own. */
const flags = ["hidden", "msHidden", "webkitHidden", "mozHidden"];

/**
 * Whether nobody can see the page that this thread runs. Then its timers hardly run, and it has no
 * animation frames; those of workers go on.
 */
export function isPageHidden(): boolean {
  const page = globalThis.document;
  const flag = page && flags.find((name) => name in page);
  return flag !== undefined && Reflect.get(page, flag) === true;
}
