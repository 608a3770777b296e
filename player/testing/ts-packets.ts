const PACKET_SIZE = 188;

export interface TsPacket {
  pid: number;
  /** A PES packet or a section begins in it. */
  startsUnit: boolean;
  bytes: Uint8Array;
}

/** The packets of a transport stream: faults are made by leaving some out, or moving them. */
export function cutTsPackets(stream: Uint8Array): TsPacket[] {
  const packets: TsPacket[] = [];
  for (let at = 0; at < stream.length; at += PACKET_SIZE) {
    const bytes = stream.subarray(at, at + PACKET_SIZE);
    const pid = ((bytes[1] & 0x1f) << 8) | bytes[2];
    packets.push({ pid, startsUnit: (bytes[1] & 0x40) !== 0, bytes });
  }
  return packets;
}
