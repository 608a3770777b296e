/** Words as they stand on the screen, found by the key in `data-word-id`. */

export function findWordElement(list: Element, key: string): HTMLElement | null {
  return list.querySelector<HTMLElement>(`[data-word-id="${key}"]`);
}

/**
 * Key of the word nearest to a point: in the nearest line, the nearest one. Silences that take no place
 * are passed over.
 */
export function findNearestWord(
  list: Element,
  x: number,
  y: number,
  isMeant: (box: DOMRect) => boolean = () => true,
): string | undefined {
  let nearest: string | undefined;
  let least = Number.POSITIVE_INFINITY;
  let leastInLine = Number.POSITIVE_INFINITY;
  for (const word of list.querySelectorAll<HTMLElement>("[data-word-id]")) {
    const box = word.getBoundingClientRect();
    if (box.width === 0 || !isMeant(box)) continue;
    const distance = Math.round(Math.max(box.top - y, y - box.bottom, 0));
    const inLine = Math.max(box.left - x, x - box.right, 0);
    if (distance > least || (distance === least && inLine >= leastInLine)) continue;
    nearest = word.dataset.wordId;
    least = distance;
    leastInLine = inLine;
  }
  return nearest;
}

/** Key of the word in the line above another one or below it. */
export function findWordBeside(list: Element, key: string, isBelow: boolean): string | undefined {
  const from = findWordElement(list, key)?.getBoundingClientRect();
  if (!from) return undefined;
  const middle = from.left + from.width / 2;
  return isBelow
    ? findNearestWord(list, middle, from.bottom, ({ top }) => top >= from.bottom - 1)
    : findNearestWord(list, middle, from.top, ({ bottom }) => bottom <= from.top + 1);
}
