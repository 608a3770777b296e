import type { Logger } from "#logging";

/** A browser may refuse, above all before the user has touched the page: the element stays paused. */
export function askToPlay(
  element: HTMLMediaElement,
  logger: Logger,
  tag: string,
  refusal: string,
): void {
  element.play().catch((reason) => logger.i(tag, refusal, reason));
}
