export { DEFAULT_LOG_LEVEL, isLevelEnabled, LogLevel, LogMap } from "./levels.ts";
export { VeskVideoLocalLog } from "./local-log/local-log.ts";
export { VeskLocalStorage } from "./local-storage.ts";
export { DefaultLogger, Logger, type LogSink, printVersion } from "./logger.ts";
export { textOf } from "./text-of.ts";
export {
  createWorkerLogger,
  replayWorkerLog,
  type WorkerLogRecord,
} from "./worker-log.ts";
