/** The request header by which services follow one request through all that it causes. */
export const TRACE_HEADER = "tracemark-str";

export interface TraceFields {
  trace_id?: string;
  tracemark_segment_id?: string;
  sequence_number?: number;
  tracemark_service_name?: string;
  tracemark_biz_name?: string;
}

let lastTrace = 999;

export function buildTracemarkId(serviceName: string): string {
  const codes = Array.from(serviceName.slice(-8), (sign) => sign.toUpperCase().charCodeAt(0));
  const digits = Array.from({ length: 8 }, () => 1 + Math.floor(Math.random() * 9));
  lastTrace++;
  return btoa(["3", codes.join(""), digits.join(""), Date.now(), lastTrace].join("."));
}

/** What a header says; nothing when it has another form. */
export function parseTracemarkString(value: unknown): TraceFields | undefined {
  if (typeof value !== "string") return undefined;
  const fields = value.split("|");
  if (fields.length !== 8) return undefined;
  // As in "src:Js,seqn:7,path:/".
  const [, second = ""] = fields[7]?.split(",") ?? [];
  const [name, sequence] = second.split(":");
  if (name !== "seqn") return undefined;
  return {
    trace_id: fields[1],
    tracemark_segment_id: fields[2],
    sequence_number: Number(sequence),
    tracemark_service_name: fields[4],
    tracemark_biz_name: fields[5],
  };
}
