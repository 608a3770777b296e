import protobuf from "protobufjs/minimal.js";

// The only 64-bit fields are asset ids. They stay within ±(2^53 − 1), so they are read as numbers;
// without this they would be objects of the library's own.
Object.assign(protobuf.util, { Long: undefined });
protobuf.configure();

/** What the generated message classes build on. */
export default {
  ...protobuf,
  isInt32: (value: unknown) => typeof value === "number" && (value | 0) === value,
  isInt64: (value: unknown) =>
    Number.isInteger(value) && Number(value) >= -(2 ** 63) && Number(value) < 2 ** 63,
};
