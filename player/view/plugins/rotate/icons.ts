/**
 * Wraps path markup in one common SVG frame, so that the three icons share size, stroke and
 * colour; both turning icons also share the lying picture.
 */
const icon = (lines: string) =>
  `<svg viewBox="-4 -4 32 32" fill="none" stroke="currentColor" stroke-width="1.7" stroke-linecap="round" stroke-linejoin="round">${lines}</svg>`;

const lyingPicture = '<rect x="3" y="12" width="18" height="9" rx="1.5"/>';

export const rotateIcons = {
  mirror: icon('<path d="M12 3v18M9 6v12H3zM15 6v12h6z"/>'),
  counterClockwise: icon(`${lyingPicture}<path d="M18 9a6 6 0 0 0-11-3M6.5 2v4.2h4.2"/>`),
  clockwise: icon(`${lyingPicture}<path d="M6 9a6 6 0 0 1 11-3M17.5 2v4.2h-4.2"/>`),
};
