export { DEFAULT_LOG_LEVEL, isLevelEnabled, isLogLevel, LogLevel, LogMap } from "./levels.ts";
export { type LocalLogOptions, VeskVideoLocalLog } from "./local-log/local-log.ts";
export { VeskLocalStorage } from "./local-storage.ts";
export { DefaultLogger, Logger, type LogSink, printVersion } from "./logger.ts";
export {
  createWorkerLogger,
  replayWorkerLog,
  type WorkerLoggerOptions,
  type WorkerLogRecord,
  WorkerLogSink,
} from "./worker-log.ts";
