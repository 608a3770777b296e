interface ServerTiming {
  name: string;
  duration?: number;
  description?: string;
  [parameter: string]: string | number | undefined;
}

/** Reads a "Server-Timing" header; nothing when it names no metric. */
export function parseServerTiming(value: unknown): ServerTiming[] | undefined {
  if (typeof value !== "string") return undefined;
  const reader = new HeaderReader(value);
  const metrics: ServerTiming[] = [];
  do {
    const name = reader.token();
    if (!name) break;
    metrics.push(readMetric(reader, name));
  } while (reader.take(","));
  return metrics.length > 0 ? metrics : undefined;
}

function readMetric(reader: HeaderReader, name: string): ServerTiming {
  const metric: ServerTiming = { name };
  /** Only the first of a name counts. */
  const seen = new Set<string>();
  while (reader.take(";")) {
    const parameter = reader.token();
    const value = parameter && reader.take("=") ? reader.value() : undefined;
    reader.skipToSeparator();
    const key = parameter.toLowerCase();
    if (!parameter || seen.has(key)) continue;
    seen.add(key);
    if (key === "dur") metric.duration = Number.parseFloat(value ?? "") || 0;
    else if (key === "desc") metric.description = value ?? "";
    else metric[parameter] = value;
  }
  if (metric.unit === "sec" && metric.duration) metric.duration *= 1000;
  delete metric.unit;
  return metric;
}

class HeaderReader {
  readonly #text: string;
  #at = 0;

  constructor(text: string) {
    this.#text = text;
  }

  #match(pattern: RegExp): string | undefined {
    pattern.lastIndex = this.#at;
    const found = pattern.exec(this.#text);
    if (!found) return undefined;
    this.#at = pattern.lastIndex;
    return found[1] ?? found[0];
  }

  /** Steps over the sign when it is next. */
  take(sign: string): boolean {
    this.#match(/\s*/y);
    if (this.#text[this.#at] !== sign) return false;
    this.#at++;
    return true;
  }

  token(): string {
    return this.#match(/\s*([^\s,;=\\]+)/y) ?? "";
  }

  value(): string | undefined {
    this.#match(/\s*/y);
    if (this.#text[this.#at] !== '"') return this.token() || undefined;
    return this.#match(/"((?:[^"\\]|\\.)*)"/y)?.replace(/\\(.)/g, "$1");
  }

  skipToSeparator(): void {
    this.#match(/[^,;]*/y);
  }
}
