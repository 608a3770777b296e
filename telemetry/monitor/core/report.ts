import { telemetrySettings } from "../../settings.ts";

/** The monitor's lines on the console: a prefix, a code and what belongs to it. */
const print =
  (channel: "log" | "warn" | "error") =>
  (code: string, ...details: unknown[]) =>
    console[channel](telemetrySettings.monitorPrefix, code, ...details);

export const report = { log: print("log"), warn: print("warn"), error: print("error") };

/** Wrong use, which the caller has to hear of. */
export class VantrelError extends Error {
  constructor(code: number | string) {
    super(`vantrel error ${code}`);
    this.name = "VantrelError";
  }
}
