import artwork from "./artwork.generated.json";

/** A drawing whose shapes fill a box of 1024 by 1024. */
export type VectorIcon = readonly [
  kind: 0,
  symbolName: string,
  markup: string,
  color: string,
  /** Under a dark system colour scheme; empty when it is the same. */
  darkColor: string,
];

/** A picture; `darkImage` is for a dark system colour scheme, and empty when there is none. */
export type RasterIcon = readonly [kind: 1, image: string, darkImage: string];

export type IconEntry = VectorIcon | RasterIcon;

export type IconName = keyof typeof artwork;

function buildRegistry(): Readonly<Partial<Record<string, IconEntry>>> {
  // Without a prototype, or a lookup of "constructor" would find something.
  const entries: Record<string, IconEntry> = Object.create(null);
  for (const [name, markup] of Object.entries(artwork)) {
    entries[name] = Object.freeze([0, name, markup, "currentColor", ""] as const);
  }
  return Object.freeze(entries);
}

/** Every icon of the application by name. */
export const icons = buildRegistry();
