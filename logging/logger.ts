import { DEFAULT_LOG_LEVEL, isLevelEnabled, isLogLevel, LogLevel, LogMap } from "./levels.ts";
import { VeskLocalStorage } from "./local-storage.ts";

type WriteLine = (tag: unknown, ...values: unknown[]) => void;

/** Takes the lines of a logger: the formatted head of the line, then its values. */
export type LogSink = Record<"e" | "w" | "i" | "d" | "v", WriteLine>;

/** A levelled console logger; a sink may take every written line as well. */
export class Logger implements LogSink {
  private name = "vesk-v";
  private level: LogLevel = DEFAULT_LOG_LEVEL;
  private id: number | (() => number) = -1;
  private output: LogSink | undefined;
  private readonly thread: string;

  constructor(threadName?: string) {
    this.thread = threadLabel(threadName);
  }

  setOutput(output: LogSink | undefined): this {
    this.output = output;
    return this;
  }

  setLevel(level: LogLevel): this {
    if (isLogLevel(level)) this.level = level;
    return this;
  }

  setId(id: number | (() => number)): this {
    this.id = id;
    return this;
  }

  setName(name: string): this {
    this.name = name;
    return this;
  }

  getLevel(): LogLevel {
    return this.level;
  }

  getOutput(): LogSink | undefined {
    return this.output;
  }

  hasOutput(): boolean {
    return this.output !== undefined;
  }

  e(tag: unknown, ...values: unknown[]): void {
    this.write(LogLevel.ERROR, tag, values);
  }

  w(tag: unknown, ...values: unknown[]): void {
    this.write(LogLevel.WARN, tag, values);
  }

  i(tag: unknown, ...values: unknown[]): void {
    this.write(LogLevel.INFO, tag, values);
  }

  d(tag: unknown, ...values: unknown[]): void {
    this.write(LogLevel.DEBUG, tag, values);
  }

  v(tag: unknown, ...values: unknown[]): void {
    this.write(LogLevel.VERBOSE, tag, values);
  }

  isLevelEnabled(current: LogLevel, message: LogLevel): boolean {
    return isLevelEnabled(current, message);
  }

  /**
   * The level that a developer asked for: by "key=letter" anywhere in the page address, else by the
   * stored value, which is honoured for 7 days unless `maxAge` says otherwise.
   */
  static loadLogLevel(key: string, maxAge: boolean | number = true): LogLevel | undefined {
    const [, ...rest] = (globalThis.location?.href ?? "").split(`${key}=`);
    const asked = rest.find((text) => /^[a-z]/.test(text))?.[0];
    if (isLogLevel(asked)) return asked;
    const stored = new VeskLocalStorage().read(key, maxAge);
    return isLogLevel(stored) ? stored : undefined;
  }

  static saveLogLevel(key: string, level: LogLevel): void {
    if (isLogLevel(level)) new VeskLocalStorage().write(key, level);
  }

  private write(level: Exclude<LogLevel, "none">, tag: unknown, values: unknown[]): void {
    if (!isLevelEnabled(this.level, level)) return;
    try {
      const id = typeof this.id === "function" ? this.id() : this.id;
      const head = `${LogMap[level].letter}|${this.name}[${id}][${this.thread}]::${printableTag(tag)}`;
      if (level === LogLevel.ERROR) console.error(head, ...values);
      else console.log(head, ...values);
      this.output?.[level](head, ...values);
    } catch {
      // A line that can't be written must not disturb the code that wrote it.
    }
  }
}

export const DefaultLogger = new Logger();

export function printVersion(name: string, version: string): void {
  const badge = (colour: string) => `background:${colour};color:#fff;padding:1px 4px`;
  console.log(
    `%c ${name} %c ${version} %c`,
    badge("#35495e"),
    badge("#2f7d5b"),
    "background:transparent",
  );
}

/** An object logs under the name of its class, a function under its own. */
function printableTag(tag: unknown): string {
  if (typeof tag === "function") return tag.name || "unknown";
  if (typeof tag === "object" && tag !== null) return tag.constructor?.name || "unknown";
  return String(tag);
}

/**
 * Workers are started from blob addresses, whose last segment is a random id: its first run of
 * letters and digits tells one worker from the next in the log.
 */
function threadLabel(threadName: string | undefined): string {
  const address = globalThis.location;
  if (address?.protocol !== "blob:") return threadName ?? "main";
  const [, run] = /(\w+)-[^/]*$/.exec(address.href) ?? [];
  if (!run) return "main";
  return threadName ? `${threadName}-${run}` : run;
}
