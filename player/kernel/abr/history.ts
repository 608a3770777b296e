import { VeskLocalStorage } from "#logging";
import { isRecord } from "#player/base";
import { AbrAlgorithmType } from "./abr-config.ts";

const KEY = "vesk-abr";
const VERSION = 3;
const MAX_AGE_MS = 3 * 24 * 60 * 60 * 1000;

/** What one kind of playback has measured last; speeds and bitrates in kbit/s. */
export interface AbrHistoryEntry {
  /** Position of the level that was measured or chosen. */
  index: number;
  bitrate: number;
  /** 0 when only the bitrate is known. */
  speed: number;
  /** ms since 1970. */
  time: number;
}

interface AbrHistory {
  version: typeof VERSION;
  time: number;
  entries: Map<AbrAlgorithmType, AbrHistoryEntry>;
}

/** Shared by all kernels of the page; all there is where nothing can be stored. */
const remembered: AbrHistory = { version: VERSION, time: 0, entries: new Map() };

const storage = new VeskLocalStorage();

export function writeAbrHistory(
  type: AbrAlgorithmType,
  entry: Omit<AbrHistoryEntry, "time">,
): void {
  const time = Date.now();
  const stored = readStored() ?? { version: VERSION, time, entries: new Map() };
  stored.entries.set(type, { ...entry, time });
  const { entries, ...record } = stored;
  storage.write(KEY, { ...record, ...Object.fromEntries(entries) });
  remembered.time = time;
  remembered.entries.set(type, { ...entry, time });
}

/** The entry of the first of the given kinds that has a recent one. */
export function findAbrHistory(types: readonly AbrAlgorithmType[]): AbrHistoryEntry | undefined {
  const { entries } = readStored() ?? remembered;
  const recent = Date.now() - MAX_AGE_MS;
  return types.map((type) => entries.get(type)).find((entry) => entry && entry.time >= recent);
}

/** Records of another version, or with anything unknown in them, count as none. */
function readStored(): AbrHistory | undefined {
  const record = storage.read(KEY);
  if (!isRecord(record) || record.version !== VERSION) return undefined;
  const entries: AbrHistory["entries"] = new Map();
  for (const type of Object.values(AbrAlgorithmType)) {
    const entry = record[type];
    if (entry === undefined) continue;
    if (!isEntry(entry)) return undefined;
    entries.set(type, entry);
  }
  return { version: VERSION, time: Number(record.time), entries };
}

function isEntry(value: unknown): value is AbrHistoryEntry {
  return isRecord(value) && [value.bitrate, value.speed, value.time].every(Number.isFinite);
}
