import { DefaultLogger, Logger, LogLevel, type LogSink } from "#logging";

const NAME = "vesk-p";
/** Of all lines that a player writes itself, not its plugins. */
export const PLAYER_TAG = "vesk-player";
/** Chooses the level: in the page's address, or in local storage. */
const LEVEL_KEY = "vesk-player-log";

const level = Logger.loadLogLevel(LEVEL_KEY) ?? LogLevel.ERROR;

/** For what belongs to no single player. */
export const packageLogger = DefaultLogger.setLevel(level).setName(NAME);

export function createPlayerLogger(instanceId: number, output: LogSink | undefined): Logger {
  return new Logger().setLevel(level).setName(NAME).setId(instanceId).setOutput(output);
}
