/** Their outer widths are taken up to multiples of this, in pixels. */
const STEP = 5;

/**
 * Hides elements of a row that is too narrow, the first first, until the others fit.
 *
 * @param demand of all elements together
 * @param widths of those that may go
 * @returns which of them have to
 */
export function chooseHidden(space: number, demand: number, widths: number[]): boolean[] {
  let left = demand;
  return widths.map((width) => {
    if (left <= space) return false;
    left -= Math.ceil(width / STEP) * STEP;
    return true;
  });
}

/** Marks an element that may go, with its place in the order; one without a place stays. */
export const fitOrder = (order: number | undefined) => ({ "data-fit-order": order });

export function fitWidth(row: HTMLElement): void {
  const orderOf = ({ dataset }: HTMLElement) => Number(dataset.fitOrder);
  const candidates = [...row.querySelectorAll<HTMLElement>("[data-fit-order]")].sort(
    (one, other) => orderOf(one) - orderOf(other),
  );
  for (const { style } of candidates) style.display = "";
  // As they are laid out, whichever way the player is turned.
  const widths = [...row.querySelectorAll<HTMLElement>(":scope > *")].map(
    ({ offsetWidth }) => offsetWidth,
  );
  if (!widths[0]) return;
  const demand = widths.reduce((sum, width) => sum + width, 0);
  // These widths are whole pixels, and what is cut off adds up.
  const space = row.offsetWidth + 2;
  const hidden = chooseHidden(space, demand, candidates.map(outerWidth));
  for (const [index, { style }] of candidates.entries()) if (hidden[index]) style.display = "none";
}

function outerWidth(element: HTMLElement): number {
  const { marginLeft, marginRight } = getComputedStyle(element);
  const margins = Number.parseFloat(marginLeft) + Number.parseFloat(marginRight);
  return element.offsetWidth + (margins || 0);
}
