/** The picture of each second of the test film, so that a test can tell which second it sees. */
export const SECOND_COLOURS = [
  "#c00000",
  "#00a000",
  "#0000c0",
  "#a0a000",
  "#a000a0",
  "#00a0a0",
  "#e08000",
  "#606060",
  "#80c0ff",
  "#401060",
];

/** The second whose colour comes nearest; encoding and drawing shift colours a little. */
export function secondOfColour(red: number, green: number, blue: number): number {
  const distances = SECOND_COLOURS.map((colour) => {
    const value = Number.parseInt(colour.slice(1), 16);
    return (
      Math.abs((value >> 16) - red) +
      Math.abs(((value >> 8) & 255) - green) +
      Math.abs((value & 255) - blue)
    );
  });
  return distances.indexOf(Math.min(...distances));
}
