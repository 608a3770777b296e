/** Gives the items one after another, and then again from the first. */
export function* takeInTurn<Item>(items: readonly Item[]): Generator<Item, never> {
  if (items.length === 0) throw new Error("There is nothing to take");
  for (;;) yield* items;
}
