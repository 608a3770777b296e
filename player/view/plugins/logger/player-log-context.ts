import type { Logger } from "#logging";
import { getPlayerDeviceId, storePlayerDeviceId } from "../../base/identity.ts";
import type { BizData } from "../../base/options.ts";
import { isSecretField, redact } from "../../base/redact.ts";
import type { WebPlayer } from "../../web-player.ts";
import { PlayerLogKey } from "./envelope.ts";
import { LogBaseInfo, readBaseInfo } from "./log-base-info.ts";

const TAG = "log-ctx";

/** What all logs of one player share, and what a page or another plugin adds to them. */
export class PlayerLogContext {
  forceSendBeacon = false;
  /** Kinds of reports that are uploaded. */
  reportTypes: readonly string[] = [];
  private watched: WebPlayer | undefined;
  private logger: Logger | undefined;
  private info = new LogBaseInfo("production");
  private readonly business: Record<string, unknown> = {};
  private summaryFields: Record<string, unknown> = {};

  get player(): WebPlayer | undefined {
    return this.watched;
  }

  get logBaseInfo(): LogBaseInfo {
    this.info.productName = this.watched?.productName || this.info.productName;
    this.info.deviceId ||= getPlayerDeviceId();
    return this.info;
  }

  setBaseInfo(player: WebPlayer, environment: string, reportTypes: readonly string[]): void {
    this.watched = player;
    this.logger = player.logger;
    this.info.env = environment;
    this.reportTypes = reportTypes;
    this.logger.i(TAG, "set base info", environment, reportTypes);
  }

  /** Without data a new session begins; what was said before about the business stays. */
  setBizData(data: BizData | undefined): void {
    if (!data) {
      this.info = new LogBaseInfo(this.info.env);
      return;
    }
    const known = readBaseInfo(data);
    Object.assign(this.info, known);
    if (known.deviceId) storePlayerDeviceId(known.deviceId);
    for (const [name, value] of Object.entries(data))
      if (!isSecretField(name)) this.business[name] = redact(value);
  }

  /** Writes into the value itself, and gives it back; nothing for one that is empty. */
  preprocessingLog(key: PlayerLogKey, value: unknown, extra?: object): object | undefined {
    if (typeof value !== "object" || value === null) return undefined;
    const log = Object.assign(value, {
      player_version: this.watched?.version ?? "",
      pack_version: this.watched?.packVersion ?? "",
      biz: this.business,
    });
    if (key !== PlayerLogKey.SUMMARY) return log;
    return Object.assign(log, { extra: { ...this.summaryFields, ...extra } });
  }

  /** Stands in every later summary. */
  appendSummaryField(name: string, value: unknown): void {
    this.summaryFields[name] = value;
  }

  clearExtraSummary(): void {
    this.summaryFields = {};
  }
}
