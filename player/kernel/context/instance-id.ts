import { VeskLocalStorage } from "#logging";

const MAX_ID = 999;

/** Numbers things through all page loads, so that the log tells them apart. */
export class InstanceCounter {
  /** Counts on in this page where nothing can be stored. */
  private last = 0;

  constructor(private readonly storageKey: string) {}

  /** After 999 comes 0. */
  next(): number {
    const storage = new VeskLocalStorage();
    const stored = storage.read(this.storageKey, false);
    if (typeof stored === "number") this.last = stored;
    this.last = this.last >= MAX_ID ? 0 : this.last + 1;
    storage.write(this.storageKey, this.last);
    return this.last;
  }
}

export const KernelInstanceId = new InstanceCounter("vesk-kernel-id");
