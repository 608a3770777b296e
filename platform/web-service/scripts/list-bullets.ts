/** "1. ", "- " and the like before an entry of a list, but neither "3.5" nor "-20". */
const BULLET = /^\s*(?:[-–•·・▪*✓✔✅]|\d+[.)、]+)(?!\d)\s*/gmu;

/** A text whose lines may be entries of a list. */
export const withoutBullets = (text: string) => text.replace(BULLET, "");
