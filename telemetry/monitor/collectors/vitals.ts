import { readCookieFlag } from "../../shared/cookies.ts";
import { messageOf } from "../../shared/records.ts";
import type { VantrelCore } from "../core/core.ts";
import { report } from "../core/report.ts";
import { writeTiming } from "../core/stores.ts";
import { VantrelCollector } from "./collector.ts";

const names = ["lcp", "cls", "fid", "fcp", "inp"] as const;
type VitalName = (typeof names)[number];
export type VitalOptions = Partial<Record<VitalName, boolean>>;

interface Vital {
  name: string;
  value: number;
}

/** Loaded on use, as the application measures none of them by itself. */
async function subscribe(name: VitalName, onReport: (vital: Vital) => void): Promise<void> {
  const { onLCP, onCLS, onFID, onFCP, onINP } = await import("web-vitals");
  const sources = { lcp: onLCP, cls: onCLS, fid: onFID, fcp: onFCP, inp: onINP };
  sources[name](onReport);
}

/** Records how the page feels: when it shows something, how it shifts and how soon it answers. */
export class VantrelChromeMetricsCollect extends VantrelCollector {
  readonly options: Readonly<Record<VitalName, boolean>>;

  /** A cookie such as "vantrel_lcp" wins over the option. */
  constructor({ core, options = {} }: { core: VantrelCore; options?: VitalOptions }) {
    super({ core, key: "event", name: "VantrelChromeMetricsCollect" });
    const isOn = (name: VitalName) => readCookieFlag(`vantrel_${name}`) ?? options[name] === true;
    this.options = {
      lcp: isOn("lcp"),
      cls: isOn("cls"),
      fid: isOn("fid"),
      fcp: isOn("fcp"),
      inp: isOn("inp"),
    };
    this.init();
  }

  init(): void {
    for (const name of names)
      if (this.options[name])
        subscribe(name, (vital) => this.#collect(vital)).catch((error) =>
          report.warn(messageOf(error)),
        );
  }

  #collect(vital: Vital): void {
    const name = vital.name.toLowerCase();
    writeTiming(name, vital.value);
    this.baseCollect({
      dimension: { name, is_official: 1, extra_info: vital },
      value: { duration: vital.value },
    });
    // Some are known only when the page is left, after the core has sent what it had.
    if (document.visibilityState === "hidden") this.core?.flush();
  }
}
