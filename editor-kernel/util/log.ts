import {
  isLevelEnabled,
  Logger,
  LogLevel,
  LogMap,
  printVersion,
  VeskVideoLocalLog,
} from "#logging";
import { KERNEL_VERSION } from "../vocabulary/engine-files.ts";

/** Names the logger, its database, its level in the page address and the file that is downloaded. */
export const LOG_NAME = "vesk-editor-kernel";

export const DEFAULT_LOG_LEVEL: LogLevel = LogLevel.NONE;

type LineLevel = Exclude<LogLevel, "none">;

const channels = { e: "error", w: "warn", i: "info", d: "debug", v: "log" } as const;

/** Writes lines to the console and keeps them in the browser's database. */
export class ConsoleLogger {
  private readonly localLog = new VeskVideoLocalLog({ idbName: LOG_NAME });
  private name = LOG_NAME;
  private id = -1;
  private level = DEFAULT_LOG_LEVEL;

  constructor(private readonly workerTag: string) {}

  getLevel(): LogLevel {
    return this.level;
  }

  setLevel(level: LogLevel): this {
    this.level = level;
    return this;
  }

  setId(id: number): this {
    this.id = id;
    return this;
  }

  setName(name: string): this {
    this.name = name;
    return this;
  }

  write(level: LineLevel, tag: string, values: unknown[]): void {
    if (!isLevelEnabled(this.level, level)) return;
    const extendedTag = this.extendTag(tag, level);
    console[channels[level]](clockTime(new Date()), extendedTag, ...values);
    this.localLog.addLog(extendedTag, values);
  }

  extendTag(tag: string, level: LogLevel): string {
    return `${LogMap[level].letter}|${this.name}[${this.id}][${this.workerTag}]::${tag}`;
  }

  downloadLocalLog(): Promise<void> {
    return this.localLog.downloadLog(`${LOG_NAME}.log`);
  }
}

export class MyLog {
  private static lastId = 0;

  private readonly console = new ConsoleLogger(workerTag())
    .setName(LOG_NAME)
    .setId(++MyLog.lastId)
    .setLevel(DEFAULT_LOG_LEVEL);

  get level(): LogLevel {
    return this.console.getLevel();
  }

  set level(level: LogLevel) {
    this.console.setLevel(level);
  }

  e(tag: string, ...values: unknown[]): void {
    this.console.write("e", tag, values);
  }

  w(tag: string, ...values: unknown[]): void {
    this.console.write("w", tag, values);
  }

  i(tag: string, ...values: unknown[]): void {
    this.console.write("i", tag, values);
  }

  d(tag: string, ...values: unknown[]): void {
    this.console.write("d", tag, values);
  }

  v(tag: string, ...values: unknown[]): void {
    this.console.write("v", tag, values);
  }

  downloadLocalLog(): Promise<void> {
    return this.console.downloadLocalLog();
  }
}

/** The level that a developer asked for in the page address or earlier. */
export function loadLogLevel(): LogLevel | undefined {
  return Logger.loadLogLevel(LOG_NAME);
}

/** A caught error as text: its stack, else its message, else what it holds. */
export function errorToString(error: unknown): string {
  if (typeof error !== "object" || error === null) return String(error);
  if ("stack" in error && error.stack) return String(error.stack);
  if ("message" in error && error.message) return String(error.message);
  try {
    return JSON.stringify(error);
  } catch {
    return String(error);
  }
}

/** The last part of the page's path: it tells one project's page, or one worker, from the next. */
function workerTag(): string {
  return globalThis.location?.pathname.split("/").filter(Boolean).at(-1) ?? "main";
}

function clockTime(now: Date): string {
  const milliseconds = String(now.getMilliseconds()).padStart(3, "0");
  return `${now.getHours()}:${now.getMinutes()}:${now.getSeconds()}.${milliseconds}`;
}

/** The kernel's one logger. It writes nothing unless a developer asks for it. */
export const logger = new MyLog();

printVersion(LOG_NAME, `${KERNEL_VERSION} [${import.meta.env?.VITE_BUILD_TIME ?? "development"}]`);
logger.level = loadLogLevel() ?? logger.level;

// For the console of a running page: there a developer sets the level, and downloads what was logged.
Object.assign(globalThis, { [LOG_NAME]: logger });
