/** Scheme and host name; a port isn't told apart. */
export const originOf = (address: string) => /^https?:\/\/[\w.-]+/.exec(address)?.[0];

/** The first address of each origin, wherever in a manifest it stands. */
export function firstAddresses(source: object): string[] {
  const found = new Map<string, string>();
  const walk = (value: unknown) => {
    if (typeof value === "string") {
      const origin = originOf(value);
      if (origin && !found.has(origin)) found.set(origin, value);
    } else if (typeof value === "object" && value !== null) Object.values(value).forEach(walk);
  };
  walk(source);
  return [...found.values()];
}
