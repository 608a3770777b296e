import type { Logger } from "#logging";
import { playerSettings } from "#player/base";
import { V3_PATH } from "#telemetry";
import { buildEnvelope, type PlayerLog, type PlayerLogKey } from "./envelope.ts";
import type { LogBaseInfo } from "./log-base-info.ts";

const TAG = "web-logger";
const TIMEOUT_MS = 5000;
const PROTOCOL_VERSION = "3.10.24";
const COUNTER_KEY = "vesk_player_client_increment_id";
/** Larger requests end with their page. */
const MAX_KEEPALIVE_BYTES = 64 * 1024;

type Collector = keyof NonNullable<typeof playerSettings.logCollectors>;

const productionAddress = () => addressOf("production");

/** The collector of each environment, asked for with every log: the settings may come after this file. */
const PLAYER_LOG_ENDPOINTS = new Map<string, () => string | undefined>([
  ["development", () => "./misc2"],
  ["production", productionAddress],
  ["oversea", () => addressOf("oversea")],
  ["logger-oversea", () => addressOf("logger-oversea")],
]);

/** Counts the envelopes of all players and pages. */
let incrementId = readCounter();

/** Puts logs into envelopes and posts these. What doesn't arrive is lost. */
export class PlayerLogSender {
  private queue: PlayerLog[] = [];
  private flushTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly logger: Logger) {}

  /** All logs of one task leave together; one that is sent immediately takes the waiting ones along. */
  sendLog(
    base: LogBaseInfo,
    key: PlayerLogKey,
    value: object,
    useBeacon = false,
    immediately = false,
  ): void {
    this.queue.push({ key, value });
    if (immediately) this.flush(base, useBeacon);
    else this.flushTimer ??= setTimeout(() => this.flush(base, useBeacon));
  }

  generateFormData(base: LogBaseInfo, logs: readonly PlayerLog[]): string {
    return buildEnvelope(base, logs, incrementId);
  }

  send(environment: string, productName: string, text: string, useBeacon = false): void {
    const collector = text && collectorAddress(environment);
    if (!collector) return;
    countEnvelope();
    const url = `${collector}?v=${PROTOCOL_VERSION}&qpn=${encodeURIComponent(productName)}`;
    this.logger.i(TAG, "send", url);
    if (useBeacon && navigator.sendBeacon?.(url, text)) return;
    this.post(url, text).catch((error) => this.logger.i(TAG, "sendLog error", error));
  }

  private flush(base: LogBaseInfo, useBeacon: boolean): void {
    clearTimeout(this.flushTimer);
    this.flushTimer = undefined;
    const logs = this.queue;
    this.queue = [];
    if (logs.length === 0) return;
    this.send(base.env, base.productName, this.generateFormData(base, logs), useBeacon);
  }

  private async post(url: string, text: string): Promise<void> {
    const body = new TextEncoder().encode(text);
    await fetch(url, {
      method: "POST",
      headers: { "Content-Type": "text/plain;charset=UTF-8" },
      body,
      // The last log leaves while the page closes.
      keepalive: body.length < MAX_KEEPALIVE_BYTES,
      signal: AbortSignal.timeout(TIMEOUT_MS),
    });
  }
}

/** Any other environment is taken for "production". */
function collectorAddress(environment: string): string | undefined {
  const findAddress = PLAYER_LOG_ENDPOINTS.get(environment) ?? productionAddress;
  return findAddress();
}

function addressOf(collector: Collector): string | undefined {
  const folder = playerSettings.logCollectors?.[collector];
  return folder && folder + V3_PATH;
}

function readCounter(): number {
  try {
    return Number.parseInt(localStorage.getItem(COUNTER_KEY) ?? "", 10) || 0;
  } catch {
    return 0;
  }
}

function countEnvelope(): void {
  incrementId += 1;
  try {
    localStorage.setItem(COUNTER_KEY, String(incrementId));
  } catch {
    // The next page begins anew.
  }
}
