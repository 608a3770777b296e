import { expect, test } from "vitest";
import { findStartCode, removeEmulationPrevention } from "./nal.ts";

/** Every array of `length` bytes with the values 0 to 3, where the patterns live. */
function* patternBytes(length: number): Generator<Uint8Array> {
  for (let n = 0; n < 4 ** length; n++) {
    yield Uint8Array.from({ length }, (_, i) => (n >> (2 * i)) & 3);
  }
}

test("finds the first start code between two positions", () => {
  for (const pattern of patternBytes(6)) {
    for (const [place, start, end] of [
      [0, 0, 6],
      [0, 1, 5],
      [9, 0, 11],
      [9, 0, 15],
      [11, 0, 17],
    ]) {
      const bytes = new Uint8Array(place + pattern.length).fill(255);
      bytes.set(pattern, place);
      const expected = Buffer.from(bytes.subarray(start, end)).indexOf("000001", 0, "hex");
      const found = findStartCode(bytes, start, end);
      if (found !== (expected < 0 ? -1 : expected + start)) {
        expect.fail(`${bytes.join(" ")} from ${start} to ${end}: ${found}`);
      }
    }
  }
});

test("drops every 03 behind two zero bytes", () => {
  const unescaped = (text: string) =>
    Buffer.from(removeEmulationPrevention(Uint8Array.from(Buffer.from(text, "hex")))).toString(
      "hex",
    );
  expect(unescaped("6500000301")).toBe("65000001");
  expect(unescaped("00000301")).toBe("00000301");
  expect(unescaped("65000003000003000003")).toBe("65000000000000");
  expect(unescaped("650000030003")).toBe("6500000003");
  const plain = Uint8Array.of(0x65, 0, 3, 0, 0, 1);
  expect(removeEmulationPrevention(plain)).toBe(plain);
});
