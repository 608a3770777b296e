import type { VideoUnit } from "#player/pipeline";

const START_CODE = [0, 0, 0, 1];

/** An access unit as the closed decoders take it: each unit behind a start code. */
export function toByteStream(units: VideoUnit[]): Uint8Array<ArrayBuffer> {
  const size = units.reduce((sum, { data }) => sum + START_CODE.length + data.length, 0);
  const stream = new Uint8Array(size);
  let position = 0;
  for (const { data } of units) {
    stream.set(START_CODE, position);
    stream.set(data, position + START_CODE.length);
    position += START_CODE.length + data.length;
  }
  return stream;
}
