import { type Logger, VeskLocalStorage } from "#logging";
import { PlayerLogKey } from "./envelope.ts";
import { packEnvelope, unpackEnvelope } from "./kept-log.ts";
import type { PlayerLogContext } from "./player-log-context.ts";
import type { PlayerLogSender } from "./player-log-sender.ts";

const TAG = "log-reissue";
const KEY = "vesk-player-web-log-temp";
const TICK_MS = 1000;
const WRITE_INTERVAL_MS = 5000;
const THREE_DAYS_MS = 3 * 24 * 60 * 60 * 1000;

/**
 * Keeps a copy of the summary that is still to come, so that the next page can send it when this one
 * dies. All players of all pages share the one copy.
 */
export class LogReissue {
  private readonly store = new VeskLocalStorage();
  private timer: ReturnType<typeof setInterval> | undefined;
  private lastWrite = 0;
  /** What lies there may come from an earlier page. */
  private mayHoldLeftover = false;

  constructor(
    private readonly context: PlayerLogContext,
    private readonly logger: Logger,
    private readonly sender: PlayerLogSender,
  ) {
    this.store.timeout = THREE_DAYS_MS;
  }

  start(): void {
    if (this.timer !== undefined) return;
    this.lastWrite = Date.now();
    this.mayHoldLeftover = true;
    this.timer = setInterval(() => this.tick(), TICK_MS);
  }

  /** The summary itself goes out, or the player is gone. */
  stop(): void {
    if (this.timer === undefined) return;
    clearInterval(this.timer);
    this.timer = undefined;
    // What another page left behind is still to be sent.
    if (!this.mayHoldLeftover) this.remove();
  }

  private tick(): void {
    if (!this.context.player) return;
    if (this.mayHoldLeftover) {
      this.mayHoldLeftover = false;
      this.sendLeftover();
    }
    if (Date.now() - this.lastWrite < WRITE_INTERVAL_MS) return;
    this.lastWrite = Date.now();
    this.keepSummary();
  }

  private sendLeftover(): void {
    const envelope = unpackEnvelope(this.store.read(KEY));
    this.remove();
    this.logger.i(TAG, envelope ? "send missing log" : "no missing log");
    const { env, productName } = this.context.logBaseInfo;
    if (envelope) this.sender.send(env, productName, envelope);
  }

  private keepSummary(): void {
    const { context } = this;
    const key = PlayerLogKey.SUMMARY;
    const value = context.preprocessingLog(key, context.player?.audienceStat, { reissue_log: 1 });
    if (!value) return;
    const envelope = this.sender.generateFormData(context.logBaseInfo, [{ key, value }]);
    this.logger.v(TAG, "write", this.store.write(KEY, packEnvelope(envelope)));
  }

  private remove(): void {
    if (VeskLocalStorage.available) localStorage.removeItem(KEY);
  }
}
