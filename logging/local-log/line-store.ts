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

  private trimWhenFull(): void {
    this.database.run({
      mode: "readonly",
      action: (store) => store.count(),
      done: (request) => {
        const count: number = request && !request.error ? request.result : 0;
        if (count === 0) return;
        this.logger.i(TAG, "count: ", count, " max: ", this.maxCount);
        if (count >= this.maxCount && !this.trimming) {
          this.deleteFromHead(count - Math.round(this.maxCount / 2));
        }
      },
    });
  }

  /** Keys grow by one a record, so a range from the oldest key on covers as many records. */
  private deleteFromHead(count: number): void {
    this.trimming = true;
    this.logger.i(TAG, "delete from head");
    this.database.run({
      mode: "readonly",
      action: (store) => store.openKeyCursor(),
      done: (request) => {
        const oldest: unknown = request && !request.error ? request.result?.key : undefined;
        if (typeof oldest !== "number") {
          this.trimming = false;
          return;
        }
        this.logger.i(TAG, "del: ", oldest, "~", oldest + count);
        this.database.run({
          action: (store) => store.delete(IDBKeyRange.bound(oldest, oldest + count)),
          done: (deletion) => {
            this.trimming = false;
            if (deletion?.error) this.logger.e(TAG, "delete error", deletion.error);
            else this.logger.i(TAG, "delete success");
          },
        });
      },
    });
  }
}
