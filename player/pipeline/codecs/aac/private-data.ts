import type { Logger } from "#logging";
import type { AacPrivData } from "../../records/samples.ts";

export function parseAacPriv(
  _logger: Logger,
  _frame: Uint8Array,
  _samplingIndex: number,
  _objectType: number,
  _mode: boolean | "all",
): { priv: AacPrivData[] } | undefined {
  return undefined;
}
