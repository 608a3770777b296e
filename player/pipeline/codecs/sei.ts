import { readUint16, removeEmulationPrevention } from "#player/base";
import type { SeiMessage } from "../records/samples.ts";
import { readUntilDamage } from "./shared/read-until-damage.ts";

/** The maker's payload type, whose data lies behind a byte and a length of its own. */
const FRAMED_TYPE = 251;

/** sei_rbsp() of H.264 (7.3.2.3) and H.265 (7.3.2.4). */
export const SeiParser = {
  /** Takes the unit without its header. The messages' bytes are copies. */
  parse(unit: Uint8Array): SeiMessage[] {
    const messages: SeiMessage[] = [];
    readUntilDamage(() => readMessages(removeEmulationPrevention(unit), messages));
    return messages;
  },
};

function readMessages(bytes: Uint8Array, messages: SeiMessage[]): void {
  let at = 0;
  // A single last byte holds the trailing bits.
  while (bytes.length - at >= 2) {
    const type = readSum(bytes, at);
    const size = readSum(bytes, type.end);
    const start = size.end;
    if (type.value === FRAMED_TYPE) {
      const length = readUint16(bytes, start + 1);
      messages.push({ type: type.value, data: bytes.slice(start + 3, start + 3 + length) });
    } else {
      messages.push({ type: type.value, data: bytes.slice(start, start + size.value) });
    }
    at = start + size.value;
  }
}

/** A number as the sum of its bytes, the last of which is not 255. */
function readSum(bytes: Uint8Array, start: number): { value: number; end: number } {
  let at = start;
  while (bytes[at] === 0xff) at++;
  if (at >= bytes.length) throw new RangeError("The number has no end.");
  return { value: 255 * (at - start) + bytes[at], end: at + 1 };
}
