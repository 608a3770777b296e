/*
 * Connects a player's events to the upload of its logs. Reports from the engine are mapped to a
 * log key, completed by the context and handed to the sender, which queues them. A summary takes
 * the same path but leaves at once, when the source changes, the page unloads or the plugin is
 * uninstalled. Between summaries the reissue keeps a copy for the next page, and one flag holds
 * each source to a single summary from here.
 */
import type { Report } from "#player/kernel";
import { LoggerPluginBase } from "../../plugin/known-plugins.ts";
import { listen } from "../../plugin/listen.ts";
import type { WebPlayer } from "../../web-player.ts";
import { PlayerLogKey } from "./envelope.ts";
import { LogReissue } from "./log-reissue.ts";
import { PlayerLogContext } from "./player-log-context.ts";
import { PlayerLogSender } from "./player-log-sender.ts";

const TAG = "logger-plugin";

/**
 * Does two jobs: its keys are the default report types, and a report whose type isn't among them
 * is ignored.
 */
const keyOfReport = new Map<string, PlayerLogKey>([
  ["summary", PlayerLogKey.SUMMARY],
  ["realtimeBeacon", PlayerLogKey.REALTIME],
  ["download", PlayerLogKey.DOWNLOAD],
  ["event", PlayerLogKey.EVENT],
]);

export interface LoggerOptions {
  /** Kinds of reports to upload; all of them when left out. Summaries always go out. */
  reportTypes?: string[];
  productName?: string;
  /** Send by beacon. */
  forceSendBeacon?: boolean;
  /** "production" unless it says otherwise. */
  env?: string;
}

/** Uploads how playback went: a summary of each source, and the engine's reports as they come. */
export class LoggerPlugin extends LoggerPluginBase {
  private readonly context = new PlayerLogContext();
  private sender: PlayerLogSender | undefined;
  private reissue: LogReissue | undefined;
  /** Of the current source. */
  private hasSentSummary = false;

  override beforeInstall(player: WebPlayer, options: LoggerOptions = {}): void {
    const { reportTypes, productName, forceSendBeacon, env = "production" } = options;
    const all = [...keyOfReport.keys()];
    // Names that the map doesn't know drop out: ["download", "other"] leaves ["download"], and an
    // empty array leaves none.
    const types = Array.isArray(reportTypes)
      ? all.filter((type) => reportTypes.includes(type))
      : all;
    if (productName) player.productName = productName;
    if (forceSendBeacon !== undefined) this.context.forceSendBeacon = forceSendBeacon;
    this.context.setBaseInfo(player, env, types);
    this.sender ??= new PlayerLogSender(player.logger);
    this.reissue = new LogReissue(this.context, player.logger, this.sender);
    player.logger.i(TAG, "beforeInstall", env, types);

    listen(player, {
      report: (report) => this.onReport(report),
      "attribute:change:src": () => this.onSource(),
      "attribute:change:bizdata": () => this.context.setBizData(player.bizData),
    });
    // Must be the same function that afterUninstall removes, which is why sendSummary is a field
    // and not a method.
    window.addEventListener("beforeunload", this.sendSummary);
    // The listener hears only later changes, so data that the player already has is taken over
    // here.
    this.context.setBizData(player.bizData);
  }

  override beforeUninstall(): void {
    this.sendSummary();
  }

  override afterUninstall(): void {
    window.removeEventListener("beforeunload", this.sendSummary);
    // sendSummary returns early when there is no summary and then leaves the timer running; this
    // ends it in that case too.
    this.reissue?.stop();
  }

  override appendSummaryField(name: string, value: unknown): void {
    this.context.appendSummaryField(name, value);
  }

  private onReport({ type, value }: Report): void {
    const key = keyOfReport.get(type);
    if (key && this.context.reportTypes.includes(type)) this.send(key, value);
  }

  /** Comes before the engine of the old source is gone. */
  private onSource(): void {
    // The order matters: sendSummary stops the reissue and sets the flag for the old source, then
    // both are made ready for the new one.
    this.sendSummary();
    this.hasSentSummary = false;
    this.reissue?.start();
  }

  private readonly sendSummary = () => {
    const summary = this.context.player?.audienceStat;
    if (this.hasSentSummary || !summary) return;
    // Drops the kept copy, so that the next page doesn't send this summary again. A leftover from
    // an earlier page that is still unsent stays.
    this.reissue?.stop();
    this.hasSentSummary = true;
    this.send(PlayerLogKey.SUMMARY, summary, true);
  };

  /**
   * The context writes its fields into the value itself and gives nothing for what is no object,
   * which is then not sent.
   */
  private send(key: PlayerLogKey, value: unknown, immediately = false): void {
    const { context } = this;
    const log = context.preprocessingLog(key, value);
    if (!log) return;
    this.sender?.sendLog(context.logBaseInfo, key, log, context.forceSendBeacon, immediately);
  }
}
