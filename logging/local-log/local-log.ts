import { LogLevel } from "../levels.ts";
import { Logger, type LogSink, printVersion } from "../logger.ts";
import { textOf } from "../text-of.ts";
import { LineStore } from "./line-store.ts";

const TAG = "vesk-video-local-log";
const VERSION = "1.0.8";
const FLUSH_INTERVAL = 1000;
/** Lines kept in memory while they can't be stored. */
const MAX_UNSAVED_LINES = 1000;

export interface LocalLogOptions {
  /** Name of the database and of its one object store. */
  idbName: string;
  /** Records at which the older half is deleted. */
  idbMaxDataCount: number;
  /** Unsaved lines at which they are stored without waiting for the timer. */
  idbMaxFoldLog: number;
  maxLogLen: number;
}

const DEFAULTS: LocalLogOptions = {
  idbName: "vesk-video-local-log",
  idbMaxDataCount: 25000,
  idbMaxFoldLog: 20,
  maxLogLen: 4096,
};

let nextId = 0;

/** A log that outlives the page: lines go to IndexedDB and can be exported as one text. */
export class VeskVideoLocalLog {
  static readonly version = VERSION;

  private readonly config: LocalLogOptions;
  private readonly logger: Logger;
  private readonly store: LineStore | undefined;
  private readonly flushTimer: ReturnType<typeof setInterval> | undefined;
  private lines: string[] = [];

  constructor(options: Partial<LocalLogOptions> = {}) {
    printVersion(TAG, VERSION);
    this.config = { ...DEFAULTS, ...options };
    this.logger = new Logger()
      .setId(nextId++)
      .setLevel(LogLevel.INFO)
      .setOutput(this.getLoggerForAdd());
    this.logger.i(TAG, "constructor", options, this.config);
    if (VeskVideoLocalLog.isSupported) {
      this.store = new LineStore(this.logger, this.config.idbName, this.config.idbMaxDataCount);
      this.flushTimer = setInterval(() => this.flush(true), FLUSH_INTERVAL);
    }
  }

  static get isSupported(): boolean {
    return LineStore.isSupported;
  }

  addLog(tag: unknown, ...values: unknown[]): void {
    const now = new Date();
    const milliseconds = String(now.getMilliseconds()).padStart(3, "0");
    const head = `${now.toLocaleString()}.${milliseconds}|${textOf(tag)}|`;
    const line = head + values.map((value) => `${textOf(value)} `).join("");
    this.lines.push(line.slice(0, this.config.maxLogLen));
    this.flush(false);
  }

  cleanLog(): void {
    this.logger.i(TAG, "clean");
    this.store?.clear();
  }

  async exportLog(): Promise<string> {
    this.logger.i(TAG, "export log");
    if (!this.store) return "";
    const stored = this.store.readAll();
    const unsaved = this.lines.length > 0 ? `\n${this.lines.join("\n")}` : "";
    return (await stored) + unsaved;
  }

  async downloadLog(fileName?: string): Promise<void> {
    this.logger.i(TAG, "download log: ", fileName);
    const text = await this.exportLog();
    if (typeof document === "undefined") {
      console.log("无document，当前是否在worker中");
      return;
    }
    const address = URL.createObjectURL(new Blob([text], { type: "text/plain" }));
    const link = document.createElement("a");
    link.href = address;
    link.download = fileName ?? `Log_web_${new Date().toLocaleString()}.log`;
    link.click();
    // The browser reads the address only after the click has been handled.
    setTimeout(() => URL.revokeObjectURL(address), 60_000);
  }

  getLoggerForAdd(): LogSink {
    const add = this.addLog.bind(this);
    return { e: add, w: add, i: add, d: add, v: add };
  }

  destroy(): void {
    this.flush(true);
    this.store?.destroy();
    clearInterval(this.flushTimer);
  }

  private flush(forced: boolean): void {
    if (!this.store?.usable) {
      if (this.lines.length > MAX_UNSAVED_LINES) this.lines.shift();
      return;
    }
    const due = forced ? this.lines.length > 0 : this.lines.length >= this.config.idbMaxFoldLog;
    if (!due) return;
    const text = this.lines.join("\n");
    this.lines = [];
    this.store.save(text);
  }
}
