import { isLogLevel, LogLevel } from "./levels.ts";
import { DefaultLogger, Logger, type LogSink } from "./logger.ts";
import { textOf } from "./text-of.ts";

/** A line written in a worker, on its way to the page. */
export interface WorkerLogRecord {
  level: LogLevel;
  tag: unknown;
  msg: unknown[];
}

interface WorkerScope {
  postMessage(message: { event: "workerLog"; data: WorkerLogRecord }): void;
}

/** Posts every line of a worker's logger to the page thread. */
export class WorkerLogSink implements LogSink {
  constructor(private readonly scope: WorkerScope) {}

  e(tag: unknown, ...msg: unknown[]): void {
    this.post(LogLevel.ERROR, tag, msg);
  }

  w(tag: unknown, ...msg: unknown[]): void {
    this.post(LogLevel.WARN, tag, msg);
  }

  i(tag: unknown, ...msg: unknown[]): void {
    this.post(LogLevel.INFO, tag, msg);
  }

  d(tag: unknown, ...msg: unknown[]): void {
    this.post(LogLevel.DEBUG, tag, msg);
  }

  v(tag: unknown, ...msg: unknown[]): void {
    this.post(LogLevel.VERBOSE, tag, msg);
  }

  private post(level: LogLevel, tag: unknown, msg: unknown[]): void {
    const send = (values: unknown[]) =>
      this.scope.postMessage({ event: "workerLog", data: { level, tag, msg: values } });
    try {
      send(msg);
    } catch {
      // A function, for one, can't leave its thread.
      send(msg.map(textOf));
    }
  }
}

interface WorkerLoggerOptions {
  scope: WorkerScope;
  level: LogLevel;
  contextId: number;
  hasExternalLogger: boolean;
  threadName: string;
}

/** The logger of one worker of the player engine. */
export function createWorkerLogger(options: WorkerLoggerOptions): Logger {
  const { scope, level, contextId, hasExternalLogger, threadName } = options;
  DefaultLogger.setLevel(level);
  const logger = new Logger(threadName).setName("vesk-k").setLevel(level).setId(contextId);
  return hasExternalLogger ? logger.setOutput(new WorkerLogSink(scope)) : logger;
}

/** Hands a worker's line to the logger that the host of the page gave to the player. */
export function replayWorkerLog(logger: LogSink, { level, tag, msg }: WorkerLogRecord): void {
  if (!isLogLevel(level) || level === LogLevel.NONE) return;
  try {
    logger[level](tag, ...msg);
  } catch {
    // The host's logger fails on its own account.
  }
}
