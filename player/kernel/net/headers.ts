import type { HeaderMap } from "./request.ts";

/** The headers of a streamed request, whose repeated ones are joined by commas. */
export function readHeaders(headers: Headers): HeaderMap {
  const map: HeaderMap = {};
  headers.forEach((value, name) => {
    for (const part of value.split(",")) addHeader(map, name, part);
  });
  return map;
}

/** The headers of the other kind of request: one text with a line for each. */
export function parseHeaderBlock(block: string): HeaderMap {
  const map: HeaderMap = {};
  for (const line of block.trim().split(/[\r\n]+/)) {
    const [name = "", ...rest] = line.split(": ");
    if (name) addHeader(map, name, rest.join(": "));
  }
  return map;
}

/** The number that the first value of a header holds behind `before`; 0 when there is none. */
export function numberInHeader(headers: HeaderMap | undefined, name: string, before = ""): number {
  const [first = ""] = [headers?.[name] ?? ""].flat();
  return Number.parseInt(first.slice(first.indexOf(before) + before.length), 10) || 0;
}

function addHeader(map: HeaderMap, name: string, value: string): void {
  const known = map[name];
  map[name] = known === undefined ? value : [known, value].flat();
}
