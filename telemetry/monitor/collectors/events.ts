/*
 * Turns the application's named events into records for the core. A call passes sampling first, by
 * the collector's own draw or by a rate for the name, then the checks of name and counts, and ends
 * in baseCollect. The action pair joins the same path after a check of its own, and seed logs are
 * replayed through event() during construction. After destroy() events are dropped with a warning.
 */
import type { SeedLog } from "../../shared/page-globals.ts";
import { type Fields, isRecord, messageOf } from "../../shared/records.ts";
import type { VantrelCore } from "../core/core.ts";
import { report, VantrelError } from "../core/report.ts";
import { VantrelCollector } from "./collector.ts";

const NAME_LENGTH = 127;

export interface EventCollectorOptions {
  core: VantrelCore;
  /** Events from before the monitor was there. */
  seedLogs?: readonly SeedLog[];
  /** Sampling rates by the name of the event. */
  eventNameSample?: Readonly<Record<string, number>>;
}

/** Records events that the application names itself. */
export class VantrelEventCollect extends VantrelCollector {
  readonly option: EventCollectorOptions;
  #isDestroyed = false;

  /** The two ends of something that takes time. */
  readonly action = {
    start: (dimension?: Fields): void => {
      // Only the members picked here go on; the rest of the dimension is dropped. After destroy()
      // the check answers {}, so event() is still reached and gives its warning.
      const { name, extra_info } = this._checkActionDimension(dimension);
      this.event({ name, extra_info, event_type: "vantrel_action_start" });
    },
    end: (dimension?: Fields): void => {
      const { name, extra_info, result_type } = this._checkActionDimension(dimension);
      this.event({ name, extra_info, result_type, event_type: "vantrel_action_end" });
    },
  };

  constructor(options: EventCollectorOptions) {
    super({ core: options.core, key: "event", name: "VantrelEventCollect" });
    this.option = options;
    // Comes after the option is stored, since replayed events look up their rates there.
    if (options.seedLogs) this.parseSeedLog(options.seedLogs);
  }

  parseSeedLog(seedLogs: readonly SeedLog[]): void {
    for (const { dimension, value, commonData } of seedLogs)
      this.event(dimension, value, commonData);
  }

  _checkActionDimension(dimension?: Fields): Fields {
    if (this.#isDestroyed) return {};
    if (!dimension) throw new Error("408");
    const { extra_info } = dimension;
    // null passes, because its typeof is "object" too; a string or a number throws.
    if (extra_info !== undefined && typeof extra_info !== "object") throw new VantrelError(406);
    return dimension;
  }

  /** @param dimension holds the name, and may hold more */
  event(dimension?: Fields, value?: Fields, commonData?: Fields): void {
    if (this.#isDestroyed) {
      report.warn("407");
      return;
    }
    const name = dimension?.name;
    // Three outcomes: true lets the event through even if the collector wasn't drawn, false drops
    // it even if it was, undefined leaves the choice to isHit.
    const isDrawn = typeof name === "string" ? this.getHitByName(name) : undefined;
    if (!this.isHit && isDrawn === undefined) {
      report.warn("401");
      return;
    }
    if (isDrawn === false) {
      report.warn("401", name);
      return;
    }
    if (!dimension || typeof name !== "string") throw new VantrelError(402);
    if (name.length > NAME_LENGTH) {
      report.error("403");
      // Changes the caller's own object. The rate is still looked up below by the uncut name.
      dimension.name = name.slice(0, NAME_LENGTH);
    }
    dimension.is_official = 1;
    const { duration, event_count } = value ?? {};
    if (!isCount(duration)) throw new VantrelError(404);
    if (!isCount(event_count)) throw new VantrelError(`405，${event_count}`);

    this.baseCollect({
      dimension: { ...dimension, extra_info: this.#write(dimension.extra_info) },
      value,
      commonData,
      mustReport: isDrawn,
      sampling: this.getSampleByName(name),
    });
  }

  #write(extra: unknown): unknown {
    if (typeof extra !== "object" || extra === null) return extra;
    try {
      // Cycles and BigInt values make this throw. The failure then goes straight to baseCollect as
      // a record of its own, past the checks in event().
      return JSON.stringify(extra);
    } catch (error) {
      const message = "extra_info 序列化异常";
      const dimension = { name: "vantrel_log_error", message, extra_info: messageOf(error) };
      this.baseCollect({ dimension });
      // The event counts also without what can't be sent.
      return undefined;
    }
  }

  getSampleByName(name: string): number | undefined {
    const { core, option } = this;
    const rates: unknown = core?.isInPirel ? core.sampleData : option.eventNameSample;
    // Own members only, so an event called "toString" finds nothing inherited.
    const rate = isRecord(rates) && Object.hasOwn(rates, name) ? rates[name] : undefined;
    return typeof rate === "number" ? rate : undefined;
  }

  /** Nothing when the name has no rate of its own. */
  getHitByName(name: string): boolean | undefined {
    const rate = this.getSampleByName(name);
    return rate === undefined ? undefined : this.core?.samplingControl(rate);
  }

  destroy(): void {
    this.#isDestroyed = true;
  }
}

/**
 * NaN and negative numbers fail, since NaN >= 0 is false; a missing count passes.
 */
const isCount = (value: unknown) =>
  value === undefined || value === null || (typeof value === "number" && value >= 0);
