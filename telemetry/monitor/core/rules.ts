import { type Fields, isRecord } from "../../shared/records.ts";
import { report } from "./report.ts";
import { type VantrelRecord, VantrelRecordKey } from "./vantrel-record.ts";

const keys: ReadonlySet<string> = new Set(Object.values(VantrelRecordKey));

type Kind = "boolean" | "string" | "number";
const is = (kind: Kind, value: unknown) => typeof value === kind;
/** For members that may be left out. */
const maybe = (kind: Kind, ...values: unknown[]) =>
  values.every((value) => value === undefined || is(kind, value));
const areNumbers = (value: unknown) =>
  isRecord(value) && Object.values(value).every((member) => is("number", member));

type Rule = (dimension: Fields, value: Fields) => boolean;

/** What the service can't do without. Records of the other keys pass as they are. */
const rules: Partial<Record<VantrelRecordKey, Rule>> = {
  load(dimension, value) {
    if (!areNumbers(value)) return false;
    switch (dimension.event_name) {
      case "vantrel_init":
      case "main_api":
        return true;
      case "fmp":
        return Boolean(value.fmp && value.fmp_time);
      case "h5_load":
        return Boolean(value.load_event_time && value.total);
      case "h5_custom_metric":
        return Boolean(dimension.custom_metric_name && value.custom_metric_timestamp);
      default:
        return false;
    }
  },
  api: ({ custom_failed, cached, api, res_type, protocol, status }, value) =>
    maybe("boolean", custom_failed, cached) &&
    maybe("string", api, res_type, protocol) &&
    maybe("number", status) &&
    areNumbers(value),
  resource({ failed, file, res_path }, value) {
    if (!is("boolean", failed) || !is("string", file)) return false;
    return failed ? is("string", res_path) : areNumbers(value);
  },
  event: ({ name }, value) => Boolean(name) && (value === undefined || areNumbers(value)),
  blood: ({ data }) =>
    !Array.isArray(data) ||
    (data.length > 0 && data.every((part) => isRecord(part) && is("string", part.com))),
};

export function isValidRecord(record: VantrelRecord | undefined): boolean {
  if (!record) {
    report.error("116");
    return false;
  }
  if (!keys.has(record.key)) {
    report.error("117");
    return false;
  }
  return rules[record.key]?.(record.dimension, record.value) ?? true;
}
