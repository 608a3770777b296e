/** Where a key leads among rows: Up and Down go from one to the next, round the ends, and in from outside. */
export function rowFor(key: string, rows: HTMLElement[]): HTMLElement | undefined {
  const from = rows.findIndex((row) => row.matches(":focus"));
  if (key === "ArrowDown") return rows[(from + 1) % rows.length];
  if (key === "ArrowUp") return rows.at(Math.max(from, 0) - 1);
  return undefined;
}
