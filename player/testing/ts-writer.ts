import { concatBytes, findStartCode } from "#player/base";

const PACKET_SIZE = 188;
const PMT_PID = 0x1000;
export const VIDEO_PID = 0x100;
/** Its PES packets tell their length. */
export const AUDIO_PID = 0x101;

/** A frame or an access unit of an elementary stream. Times are in ticks of the MPEG clock. */
export interface TimedUnit {
  pts: number;
  dts: number;
  data: Uint8Array;
}

interface PesPacket {
  /** A packet in which no unit begins has none. */
  times?: { pts: number; dts: number };
  payload: Uint8Array;
}

interface ElementaryStream {
  pid: number;
  /** As the program map names it. */
  type: number;
  descriptors?: number[];
  packets: PesPacket[];
}

/** One PES packet for each unit. */
export function packUnits(units: readonly TimedUnit[]): PesPacket[] {
  return units.map(({ pts, dts, data }) => ({ times: { pts, dts }, payload: data }));
}

/**
 * Two PES packets for each unit, which begin up to five bytes in front of the unit and up to forty
 * behind its beginning: in start codes, headers and parameter sets.
 */
export function packAnywhere(units: readonly TimedUnit[]): PesPacket[] {
  const packets: PesPacket[] = [];
  let head = new Uint8Array(0);
  units.forEach(({ pts, dts, data }, i) => {
    const end = i === units.length - 1 ? data.length : data.length - (i % 6);
    const border = Math.min(1 + (i % 40), end);
    const payload = concatBytes([head, data.subarray(0, border)]);
    packets.push({ times: { pts, dts }, payload }, { payload: data.subarray(border, end) });
    head = data.slice(end);
  });
  return packets;
}

/** Each PES packet begins with the last bytes of the unit before, and says when its own begins. */
export function packShifted(units: readonly TimedUnit[]): PesPacket[] {
  const shift = 5;
  let rest = new Uint8Array(0);
  return units.map(({ pts, dts, data }, i) => {
    const end = i === units.length - 1 ? data.length : data.length - shift;
    const payload = concatBytes([rest, data.subarray(0, end)]);
    rest = data.slice(end);
    return { times: { pts, dts }, payload };
  });
}

/** The last slice of each picture has a PES packet of its own, which says another time. */
export function packLastSlices(units: readonly TimedUnit[]): PesPacket[] {
  if (units[0].data[0] > 0) return packUnits(units); // Sound has no start codes.
  return units.flatMap(({ pts, dts, data }) => {
    let border = 0;
    for (let at = 0; at >= 0; at = findStartCode(data, at + 1)) border = at;
    return [
      { times: { pts, dts }, payload: data.subarray(0, border) },
      { times: { pts: pts + 900, dts: dts + 900 }, payload: data.subarray(border) },
    ];
  });
}

export function writeTs(streams: readonly ElementaryStream[]): Uint8Array {
  const entries = streams.flatMap(({ pid, type, descriptors = [] }) => [
    type,
    0xe0 | (pid >> 8),
    pid,
    0xf0,
    descriptors.length,
    ...descriptors,
  ]);
  const queue = streams.flatMap(({ pid, packets }) => {
    let time = 0;
    return packets.map((packet) => {
      time = packet.times?.dts ?? time;
      return { pid, time, packet };
    });
  });
  queue.sort((a, b) => a.time - b.time);
  return concatBytes([
    writeSection(0, [0, 1, 0xe0 | (PMT_PID >> 8), PMT_PID & 255], 0),
    writeSection(PMT_PID, [0xe1, 0, 0xf0, 0, ...entries], 2),
    ...queue.flatMap(({ pid, packet }) => writePes(pid, packet)),
  ]);
}

function writeSection(pid: number, content: number[], table: number): Uint8Array {
  const length = 5 + content.length + 4;
  const head = [0x47, 0x40 | (pid >> 8), pid, 0x10, 0, table, 0xb0 | (length >> 8), length, 0, 1];
  const packet = new Uint8Array(PACKET_SIZE).fill(255);
  packet.set([...head, 0xc1, 0, 0, ...content]);
  return packet;
}

function writePes(pid: number, { times, payload }: PesPacket): Uint8Array[] {
  const header = times ? [...timeStamp(3, times.pts), ...timeStamp(1, times.dts)] : [];
  const isAudio = pid === AUDIO_PID;
  const length = isAudio ? 3 + header.length + payload.length : 0;
  const start = [
    0,
    0,
    1,
    isAudio ? 0xc0 : 0xe0,
    length >> 8,
    length,
    0x80,
    times ? 0xc0 : 0,
    header.length,
  ];
  const pes = concatBytes([Uint8Array.from([...start, ...header]), payload]);
  const packets: Uint8Array[] = [];
  for (let at = 0; at < pes.length; ) {
    const size = Math.min(PACKET_SIZE - 4, pes.length - at);
    const packet = new Uint8Array(PACKET_SIZE).fill(255);
    const stuffing = PACKET_SIZE - 4 - size;
    packet.set([0x47, (at === 0 ? 0x40 : 0) | (pid >> 8), pid, stuffing > 0 ? 0x30 : 0x10]);
    if (stuffing > 0) packet[4] = stuffing - 1;
    if (stuffing > 1) packet[5] = 0;
    packet.set(pes.subarray(at, at + size), PACKET_SIZE - size);
    packets.push(packet);
    at += size;
  }
  return packets;
}

/** 33 bits in five bytes; `mark` tells which time stamp it is. */
function timeStamp(mark: number, time: number): number[] {
  const ticks = BigInt(time) & 0x1ffffffffn;
  const part = (shift: bigint, bits: bigint) => Number((ticks >> shift) & ((1n << bits) - 1n));
  const middle = (part(15n, 15n) << 1) | 1;
  const low = (part(0n, 15n) << 1) | 1;
  return [(mark << 4) | (part(30n, 3n) << 1) | 1, middle >> 8, middle & 255, low >> 8, low & 255];
}
