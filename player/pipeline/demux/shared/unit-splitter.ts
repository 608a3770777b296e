import { concatBytes, findStartCode } from "#player/base";

const START_CODE_SIZE = 3;

interface SplitPayload {
  /** What an earlier payload began and this one ended. */
  rest?: Uint8Array;
  /** The units that lie wholly in this payload. */
  units: Uint8Array[];
  /** What there is of the last unit, which the next payload may go on with. */
  open?: Uint8Array;
}

/**
 * Cuts a stream of NAL units between start codes (Rec. ITU-T H.264, annex B), which comes in
 * payloads that are cut anywhere, in a start code too.
 */
export class UnitSplitter {
  /** The unit that goes on in the next payload. */
  private pieces: Uint8Array[] | undefined;
  /** Zero bytes at the end of the payloads so far, up to three: a start code may begin in them. */
  private zeros = 0;

  split(payload: Uint8Array): SplitPayload {
    const result: SplitPayload = { units: [] };
    let start = -1;
    const leading = countZeros(payload, 0, 1);
    if (payload[leading] === 1 && this.zeros + leading >= 2) {
      // The start code has up to three zero bytes; the others belong to the unit.
      result.rest = this.end(Math.min(this.zeros, 3 - leading));
      start = leading + 1;
    }
    let code = findStartCode(payload, Math.max(start, 0));
    while (code >= 0) {
      const end = code > Math.max(start, 0) && payload[code - 1] === 0 ? code - 1 : code;
      if (start < 0) {
        this.pieces?.push(payload.subarray(0, end));
        result.rest = this.end();
      } else if (end > start) {
        result.units.push(payload.subarray(start, end));
      }
      start = code + START_CODE_SIZE;
      code = findStartCode(payload, start);
    }
    if (start < 0) this.pieces?.push(payload);
    else {
      result.open = payload.subarray(start);
      this.pieces = [result.open];
    }
    const trailing = countZeros(payload, payload.length - 1, -1);
    this.zeros = trailing === payload.length ? Math.min(this.zeros + trailing, 3) : trailing;
    return result;
  }

  /** Ends the open unit, without so many of its last bytes. */
  end(trimmed = 0): Uint8Array | undefined {
    const { pieces } = this;
    this.pieces = undefined;
    if (!pieces) return undefined;
    const unit = pieces.length === 1 ? pieces[0] : concatBytes(pieces);
    return unit.length > trimmed ? unit.subarray(0, unit.length - trimmed) : undefined;
  }

  reset(): void {
    this.pieces = undefined;
    this.zeros = 0;
  }
}

/** Zero bytes in a row from a place on, up to three. */
function countZeros(bytes: Uint8Array, from: number, step: 1 | -1): number {
  let count = 0;
  while (count < 3 && bytes[from + count * step] === 0) count++;
  return count;
}
