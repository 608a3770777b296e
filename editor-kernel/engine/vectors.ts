import type { EngineVector } from "#editor-kernel/contract";

/** The items of a list that the engine made for the kernel, in order. The list itself is freed. */
export function takeItems<Item>(vector: EngineVector<Item>): Item[] {
  const items: Item[] = [];
  for (let index = 0; index < vector.size(); index++) {
    const item = vector.get(index);
    if (item !== undefined) items.push(item);
  }
  vector.delete();
  return items;
}
