const SEVEN_DAYS = 7 * 24 * 60 * 60 * 1000;

let usable: boolean | undefined;

/**
 * Local storage whose values carry the time they were written, so that old ones can be ignored.
 * Workers and Node have no local storage: there nothing is stored and nothing is found.
 */
export class VeskLocalStorage {
  /** The default maximum age, in milliseconds. */
  timeout = SEVEN_DAYS;

  /** Whether local storage takes a value; found once for each thread. */
  static get available(): boolean {
    if (usable === undefined) {
      try {
        localStorage.setItem("alg", "test");
        usable = true;
      } catch {
        usable = false;
      }
    }
    return usable;
  }

  write(key: string, value: unknown): boolean {
    if (!VeskLocalStorage.available) return false;
    try {
      localStorage.setItem(key, JSON.stringify({ value, time: Date.now() }));
      return true;
    } catch {
      return false;
    }
  }

  /** The stored value, unless it is older than `maxAge`: true for `timeout`, false for any age. */
  read(key: string, maxAge: boolean | number = true): unknown {
    if (!VeskLocalStorage.available) return undefined;
    try {
      const entry: unknown = JSON.parse(localStorage.getItem(key) ?? "null");
      if (typeof entry !== "object" || entry === null || !("value" in entry)) return undefined;
      const limit = maxAge === true ? this.timeout : maxAge;
      const written = "time" in entry && typeof entry.time === "number" ? entry.time : 0;
      return limit && Date.now() - written >= limit ? undefined : entry.value;
    } catch {
      return undefined;
    }
  }
}
