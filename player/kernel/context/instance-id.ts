import { VeskLocalStorage } from "#logging";

const STORAGE_KEY = "vesk-kernel-id";
const MAX_ID = 999;

/** Counts on in this page where nothing can be stored. */
let last = 0;

/** Tells the kernels of all page loads apart in the log. */
export function nextInstanceId(): number {
  const storage = new VeskLocalStorage();
  const stored = storage.read(STORAGE_KEY, false);
  if (typeof stored === "number") last = stored;
  last = last >= MAX_ID ? 0 : last + 1;
  storage.write(STORAGE_KEY, last);
  return last;
}
