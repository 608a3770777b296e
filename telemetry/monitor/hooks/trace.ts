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
  const code = Array.from(serviceName.slice(-8), (sign) => sign.toUpperCase().charCodeAt(0)).join(
    "",
  );
  const digits = Array.from({ length: 8 }, () => 1 + Math.floor(Math.random() * 9)).join("");
  lastTrace++;
  return btoa(["3", code, digits, Date.now(), lastTrace].join("."));
}

/** What a header says; nothing when it has another form. */
export function parseTracemarkString(value: unknown): TraceFields | undefined {
  if (typeof value !== "string") return undefined;
  const fields = value.split("|");
  const [name, sequence] = fields[7]?.split(",")[1]?.split(":") ?? [];
  if (fields.length !== 8 || name !== "seqn") return undefined;
  return {
    trace_id: fields[1],
    tracemark_segment_id: fields[2],
    sequence_number: Number(sequence),
    tracemark_service_name: fields[4],
    tracemark_biz_name: fields[5],
  };
}
