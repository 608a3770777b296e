/** One frame of encoded silence for each AAC channel configuration, as it goes into an MP4. */
const silentFrames: Record<number, string> = {
  1: "01182007",
  2: "211004608c1c",
  3: "011820010880230460e0",
  4: "01182001088023046003182007",
  5: "011820010880230460231004608c1c",
  6: "011820010880230460231004608c0c230000e0",
  7: "011820010880230460231004608c04a2008c11818460001c",
};

const decoded = new Map<number, Uint8Array>();

/** The same frames serve AAC-LC and HE-AAC: silence needs no upper band. */
const knownCodec = /^mp4a\.40\.(2|5|29)$/i;

/** The bytes are shared: they are copied when a segment is written. */
export function getSilentFrame(codec: string, channelCount: number): Uint8Array | undefined {
  const digits = silentFrames[channelCount];
  if (!digits || !knownCodec.test(codec)) return undefined;
  let frame = decoded.get(channelCount);
  if (!frame) {
    frame = Uint8Array.from(digits.match(/../g) ?? [], (byte) => Number.parseInt(byte, 16));
    decoded.set(channelCount, frame);
  }
  return frame;
}
