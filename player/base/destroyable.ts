export interface Destroyable {
  destroy(): void;
}

/** What an object owns: everything whose life ends with its own, in the order it was made. */
export class DestroyableList {
  private items: Destroyable[] = [];

  push(...items: Destroyable[]): void {
    this.items.push(...items);
  }

  /** Only takes the item out of the list: the caller destroys it. */
  destroyItem(item: Destroyable): void {
    const index = this.items.indexOf(item);
    if (index >= 0) this.items.splice(index, 1);
  }

  /** The list can be used again afterwards. */
  destroy(): void {
    const items = this.items;
    this.items = [];
    for (const item of items) item.destroy();
  }
}

/** The base of engine objects that own others: put those, listener handles too, into `owned`. */
export abstract class AbstractDestroyable implements Destroyable {
  protected readonly owned = new DestroyableList();

  destroy(): void {
    this.owned.destroy();
  }
}
