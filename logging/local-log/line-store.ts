import type { Logger } from "../logger.ts";
import { LogDatabase } from "./database.ts";

const TAG = "idb-backend";

/** Keeps log lines in IndexedDB and drops the oldest when they grow too many. */
export class LineStore {
  private readonly database: LogDatabase;
  private readonly savesBetweenCounts: number;
  private saves = 0;
  private trimming = false;

  constructor(
    private readonly logger: Logger,
    name: string,
    private readonly maxCount: number,
  ) {
    this.database = new LogDatabase(logger, name);
    this.savesBetweenCounts = Math.max(1, Math.min(100, Math.round(maxCount / 10)));
    this.trimWhenFull();
  }

  static get isSupported(): boolean {
    return typeof indexedDB !== "undefined";
  }

  get usable(): boolean {
    return this.database.usable;
  }

  save(text: string): void {
    this.database.run({
      action: (store) => store.add({ value: text }),
      done: (request) => {
        if (request?.error) this.logger.e(TAG, "save log err", request.error);
      },
    });
    this.saves += 1;
    if (this.saves % this.savesBetweenCounts === 0) this.trimWhenFull();
  }

  /** Every record in the order of writing, each followed by a line feed. */
  readAll(): Promise<string> {
    return new Promise((resolve) => {
      this.database.run({
        mode: "readonly",
        action: (store) => store.getAll(),
        done: (request) => {
          const records: { value: string }[] = request && !request.error ? request.result : [];
          resolve(records.map(({ value }) => `${value}\n`).join(""));
        },
      });
    });
  }

  clear(): void {
    this.database.run({ action: (store) => store.clear() });
  }

  destroy(): void {
    this.database.destroy();
  }

  /**
   * Several logs may share the store. Each deletes from the record that it has counted from, so that
   * none goes on where another has just deleted.
   */
  private trimWhenFull(): void {
    let first: IDBRequest<IDBCursor | null> | undefined;
    this.database.run({
      mode: "readonly",
      action: (store) => {
        first = store.openKeyCursor();
        return store.count();
      },
      done: (request) => {
        const count: number = request && !request.error ? request.result : 0;
        if (count === 0) return;
        this.logger.i(TAG, "count: ", count, " max: ", this.maxCount);
        const oldest: unknown = first?.result?.key;
        if (count >= this.maxCount && !this.trimming && typeof oldest === "number")
          this.deleteFromHead(oldest, count - Math.round(this.maxCount / 2));
      },
    });
  }

  /** Keys grow by one a record, so a range from the oldest key on covers as many records. */
  private deleteFromHead(oldest: number, count: number): void {
    this.trimming = true;
    this.logger.i(TAG, "delete from head");
    this.logger.i(TAG, "del: ", oldest, "~", oldest + count);
    this.database.run({
      action: (store) => store.delete(IDBKeyRange.bound(oldest, oldest + count)),
      done: (deletion) => {
        this.trimming = false;
        if (deletion?.error) this.logger.e(TAG, "delete error", deletion.error);
        else this.logger.i(TAG, "delete success");
      },
    });
  }
}
