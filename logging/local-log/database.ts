import type { Logger } from "../logger.ts";

const TAG = "idb-wrapper";
const MAX_WAITING_TASKS = 1000;

interface StoreTask {
  mode?: IDBTransactionMode;
  action: (store: IDBObjectStore) => IDBRequest;
  /** Called with the finished request, or with none when the database can't be used. */
  done?: (request?: IDBRequest) => void;
}

type State =
  | { kind: "idle" }
  | { kind: "opening"; waiting: StoreTask[] }
  | { kind: "ready"; database: IDBDatabase }
  | { kind: "error" };

/** One object store of one database, opened by the first task that needs it. */
export class LogDatabase {
  private state: State = { kind: "idle" };

  constructor(
    private readonly logger: Logger,
    private readonly name: string,
  ) {}

  get usable(): boolean {
    return this.state.kind !== "error";
  }

  run(task: StoreTask): void {
    if (this.state.kind === "idle") this.open();
    switch (this.state.kind) {
      case "ready":
        this.transact(this.state.database, task);
        break;
      case "opening":
        if (this.state.waiting.length >= MAX_WAITING_TASKS) this.state.waiting.shift()?.done?.();
        this.state.waiting.push(task);
        break;
      default:
        task.done?.();
    }
  }

  destroy(): void {
    this.logger.i(TAG, "destroy");
    const before = this.state;
    this.state = { kind: "error" };
    if (before.kind === "ready") before.database.close();
    if (before.kind === "opening") for (const task of before.waiting) task.done?.();
  }

  private open(): void {
    const waiting: StoreTask[] = [];
    const opening: State = { kind: "opening", waiting };
    this.state = opening;

    const fail = (error: unknown) => {
      if (this.state !== opening) return;
      this.state = { kind: "error" };
      this.logger.e(TAG, "open error.", error);
      for (const task of waiting) task.done?.();
    };

    this.logger.i(TAG, "open");
    let request: IDBOpenDBRequest;
    try {
      request = indexedDB.open(this.name, 1);
    } catch (error) {
      fail(error);
      return;
    }
    request.onupgradeneeded = () => {
      this.logger.i(TAG, "open upgradeneeded.");
      const database = request.result;
      if (database.objectStoreNames.contains(this.name)) database.deleteObjectStore(this.name);
      database
        .createObjectStore(this.name, { keyPath: "id", autoIncrement: true })
        .createIndex("id", "id", { unique: true });
    };
    request.onerror = () => fail(request.error);
    request.onsuccess = () => {
      if (this.state !== opening) {
        request.result.close(); // Destroyed while it was opening.
        return;
      }
      this.state = { kind: "ready", database: request.result };
      // The browser closes it when the user clears the site's data. The next task opens a new one.
      request.result.onclose = () => {
        this.state = { kind: "idle" };
      };
      this.logger.i(TAG, "open success.");
      for (const task of waiting) this.transact(request.result, task);
    };
  }

  private transact(database: IDBDatabase, task: StoreTask): void {
    let transaction: IDBTransaction;
    let request: IDBRequest;
    try {
      transaction = database.transaction(this.name, task.mode ?? "readwrite");
      request = task.action(transaction.objectStore(this.name));
    } catch (error) {
      this.logger.e(TAG, "transaction error.", error);
      task.done?.();
      return;
    }
    // A failed request ends in an abort as well, so each task is answered once.
    transaction.oncomplete = () => task.done?.(request);
    transaction.onabort = () => task.done?.(request);
  }
}
