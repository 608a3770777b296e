export const LogLevel = {
  NONE: "none",
  ERROR: "e",
  WARN: "w",
  INFO: "i",
  DEBUG: "d",
  VERBOSE: "v",
} as const;
export type LogLevel = (typeof LogLevel)[keyof typeof LogLevel];

export const DEFAULT_LOG_LEVEL: LogLevel = LogLevel.ERROR;

/** Rank and letter of each level: a logger writes the lines whose rank is not above its own. */
export const LogMap: Record<LogLevel, { rank: number; letter: string }> = {
  none: { rank: 1, letter: "N" },
  e: { rank: 100, letter: "E" },
  w: { rank: 200, letter: "W" },
  i: { rank: 300, letter: "I" },
  d: { rank: 400, letter: "D" },
  v: { rank: 500, letter: "V" },
};

export function isLogLevel(value: unknown): value is LogLevel {
  return typeof value === "string" && Object.hasOwn(LogMap, value);
}

export function isLevelEnabled(current: LogLevel, message: LogLevel): boolean {
  return LogMap[current].rank >= LogMap[message].rank;
}
