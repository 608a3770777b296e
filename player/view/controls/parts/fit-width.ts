/** What a narrow row hides, the first first. All that isn't named here stays. */
const HIDING_ORDER = [
  "danmaku",
  "audio-track",
  "quality",
  "playback-rate",
  "overflow",
  "picture-in-picture",
  "duration",
  "current-time",
  "refresh",
  "fullscreen",
  "window-fullscreen",
  "mute",
] as const;

export type Hideable = (typeof HIDING_ORDER)[number];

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

/** Marks an element that may be hidden. */
export const hideable = (name: Hideable | undefined) => ({ "data-hideable": name });

export function fitWidth(row: HTMLElement): void {
  const candidates = HIDING_ORDER.flatMap((name) => [
    ...row.querySelectorAll<HTMLElement>(`[data-hideable=${name}]`),
  ]);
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
