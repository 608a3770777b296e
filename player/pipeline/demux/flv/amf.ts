import type { Logger } from "#logging";
import { decodeUtf8, failureMessage, readUint16, readUint32 } from "#player/base";

const TAG = "AMF";

/** Value types of the Action Message Format, version 0. */
enum Marker {
  NUMBER = 0,
  BOOLEAN = 1,
  STRING = 2,
  OBJECT = 3,
  ECMA_ARRAY = 8,
  OBJECT_END = 9,
  STRICT_ARRAY = 10,
  DATE = 11,
  LONG_STRING = 12,
}

/** A value that was read. `size` is the position behind it, not a length. */
interface AmfValue<Data = unknown> {
  data: Data;
  size: number;
  /** The value is the mark that ends an object. */
  objectEnd?: boolean;
}

interface AmfProperty {
  name: string;
  value: unknown;
}

/** Reads the values of FLV script tags. Reading past the end fails, except in `parseMetadata`. */
export const AmfParser = {
  /** The value of a script tag under its name, such as "onMetaData". */
  parseMetadata(logger: Logger, bytes: Uint8Array): Record<string, unknown> {
    try {
      const name = parseValue(logger, bytes, 0);
      const value = parseValue(logger, bytes, name.size);
      return typeof name.data === "string" ? { [name.data]: value.data } : {};
    } catch (failure) {
      logger.i(TAG, failureMessage(failure));
      return {};
    }
  },

  /** A name and a value. */
  parseVariable(logger: Logger, bytes: Uint8Array, position: number): AmfValue<AmfProperty> {
    const name = parseString(bytes, position);
    const { data: value, size, objectEnd } = parseValue(logger, bytes, name.size);
    return { data: { name: name.data, value }, size, objectEnd };
  },

  /** `size` is the length. */
  parseLongString(bytes: Uint8Array, position: number): AmfValue<string> {
    const length = readUint32(bytes, position);
    return { data: readText(bytes, position + 4, length), size: 4 + length };
  },

  /** `size` is the length. */
  parseDate(bytes: Uint8Array, position: number): AmfValue<Date> {
    const view = viewOf(bytes);
    const minutesFromUtc = view.getInt16(position + 8);
    return { data: new Date(view.getFloat64(position) + minutesFromUtc * 60_000), size: 10 };
  },
};

function parseValue(logger: Logger, bytes: Uint8Array, position: number): AmfValue {
  const marker = viewOf(bytes).getUint8(position);
  const start = position + 1;
  switch (marker) {
    case Marker.NUMBER:
      return { data: viewOf(bytes).getFloat64(start), size: start + 8 };
    case Marker.BOOLEAN:
      return { data: viewOf(bytes).getUint8(start) !== 0, size: start + 1 };
    case Marker.STRING:
      return parseString(bytes, start);
    case Marker.OBJECT:
      return parseProperties(logger, bytes, start, 4);
    case Marker.ECMA_ARRAY: // The count in front is a hint only.
      return parseProperties(logger, bytes, start + 4, 8);
    case Marker.OBJECT_END:
      return { data: undefined, size: start, objectEnd: true };
    case Marker.STRICT_ARRAY:
      return parseList(logger, bytes, start);
    case Marker.DATE:
      return fromLength(AmfParser.parseDate(bytes, start), start);
    case Marker.LONG_STRING:
      return fromLength(AmfParser.parseLongString(bytes, start), start);
    default:
      logger.v(TAG, "Unsupported AMF value type ", marker);
      return { data: undefined, size: bytes.length };
  }
}

function fromLength({ data, size }: AmfValue, start: number): AmfValue {
  return { data, size: start + size };
}

function parseString(bytes: Uint8Array, position: number): AmfValue<string> {
  const length = readUint16(bytes, position);
  return { data: readText(bytes, position + 2, length), size: position + 2 + length };
}

function readText(bytes: Uint8Array, start: number, length: number): string {
  if (start + length > bytes.length) throw new RangeError("The text goes on behind the data.");
  return decodeUtf8(bytes.subarray(start, start + length))
    .replaceAll("\0", " ")
    .trim();
}

/** Properties up to the end mark, which some muxers leave out at the end of the tag. */
function parseProperties(
  logger: Logger,
  bytes: Uint8Array,
  start: number,
  reserved: number,
): AmfValue<Record<string, unknown>> {
  const entries: [name: string, value: unknown][] = [];
  let at = start;
  while (at < bytes.length - reserved) {
    const { data, size, objectEnd } = AmfParser.parseVariable(logger, bytes, at);
    if (objectEnd) break;
    entries.push([data.name, data.value]);
    at = size;
  }
  const isEndMark = bytes[at] === 0 && bytes[at + 1] === 0 && bytes[at + 2] === Marker.OBJECT_END;
  return { data: Object.fromEntries(entries), size: isEndMark ? at + 3 : at };
}

function parseList(logger: Logger, bytes: Uint8Array, start: number): AmfValue<unknown[]> {
  const count = readUint32(bytes, start);
  const list: unknown[] = [];
  let at = start + 4;
  while (list.length < count && at < bytes.length) {
    const { data, size } = parseValue(logger, bytes, at);
    list.push(data);
    at = size;
  }
  return { data: list, size: at };
}

function viewOf({ buffer, byteOffset, byteLength }: Uint8Array): DataView {
  return new DataView(buffer, byteOffset, byteLength);
}
