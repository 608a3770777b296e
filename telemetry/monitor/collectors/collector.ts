import { type Fields, isRecord } from "../../shared/records.ts";
import { type VantrelCore, WhiteUserStatus } from "../core/core.ts";
import { report, VantrelError } from "../core/report.ts";
import { MONITOR_VERSION, type VantrelRecordKey } from "../core/vantrel-record.ts";

interface CollectorOptions {
  core?: VantrelCore;
  key: VantrelRecordKey;
  /** Written into each record, as is the version. */
  name: string;
  version?: string;
  sampling?: number;
}

interface CollectedRecord {
  key?: VantrelRecordKey;
  dimension: Fields;
  value?: Fields;
  commonData?: Fields;
  mustReport?: boolean;
  /** Rate of the record's own. */
  sampling?: number;
}

const isRate = (rate: unknown): rate is number =>
  typeof rate === "number" && rate >= 0 && rate <= 1;

/** The base of all that the monitor observes with: names and samples the records. */
export class VantrelCollector {
  readonly baseOptions: CollectorOptions;
  readonly key: VantrelRecordKey;
  readonly version: string;
  readonly name: string;
  core?: VantrelCore;
  sampling = 0;
  isHit = false;

  constructor(options: CollectorOptions) {
    if (!options?.key) throw new VantrelError(101);
    const { key, version = MONITOR_VERSION, name, core } = options;
    this.baseOptions = options;
    this.key = key;
    this.version = version;
    this.name = name;
    if (core) this.updateCore(core);
  }

  updateCore(core: VantrelCore): void {
    if (!isRecord(core?.sampleData) || typeof core.collect !== "function")
      throw new VantrelError(121);
    this.core?.broadcastSample.off(this.broadcastSampleFb);
    this.core = core;
    this.sampling = this.getSample(this.baseOptions.sampling);
    if (this.sampling !== 0) this.isHit = this.samplingControl(this.sampling);
    core.broadcastSample.on(this.broadcastSampleFb);
  }

  /** The rate that holds for the collector: never above the page's own. */
  getSample(requested: number = 1): number {
    const { sampleData, isInPirel } = this.core ?? {};
    const pageRate = sampleData?.core ?? 1;
    if (this.key === "load") return pageRate;
    if (!isRate(requested)) {
      report.warn("102", `${this.key}，采用Core的采样率`);
      return pageRate;
    }
    const rate = isInPirel ? Number(sampleData?.[this.key] ?? 1) : requested;
    if (pageRate === 0 || pageRate >= rate) return rate;
    report.warn("115", this.key);
    return pageRate;
  }

  /** Whether the page's draw takes a rate in. */
  samplingControl(rate: number): boolean {
    const { core } = this;
    return (
      Boolean(core?.sampleData.isHit) && Boolean(core?.samplingControl(rate / core.sampleData.core))
    );
  }

  readonly broadcastSampleFb = (): void => {
    if (this.core?.getWhiteUserStatus() === WhiteUserStatus.white) {
      this.sampling = 1;
      this.isHit = true;
      return;
    }
    const rate = this.getSample(this.baseOptions.sampling);
    if (rate === this.sampling) return;
    this.sampling = rate;
    if (rate !== 0) this.isHit = this.samplingControl(rate);
  };

  baseCollect(record: CollectedRecord): void {
    const { core } = this;
    if (!core) {
      report.warn("110", this.key);
      return;
    }
    const isOrdinary = core.getWhiteUserStatus() === WhiteUserStatus.ordinary;
    if (!this.isHit && isOrdinary && !record.mustReport) return;
    const { key = this.key, value = {}, commonData, mustReport, sampling } = record;
    const dimension = {
      collect_version: this.version,
      collect_name: this.name,
      ...record.dimension,
      sample_rate: sampling ?? this.sampling,
    };
    const measured = Object.entries(value).filter(
      ([, member]) => member !== null && member !== undefined,
    );
    try {
      core.collect(key, dimension, Object.fromEntries(measured), commonData, mustReport);
    } catch (error) {
      report.warn("126", error);
    }
  }

  /** Tells the service why there will be no records, whatever the sampling. */
  protected collectFailure(fields: Fields): void {
    this.core?.collect("event", { name: "vantrel_error", sample_rate: 1, ...fields });
  }
}
