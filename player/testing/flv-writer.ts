import { concatBytes, writeUint32 } from "#player/base";
import { FlvTagType } from "../pipeline/demux/flv/tag-reader.ts";
import type { CutSamples } from "./cut-samples.ts";

/** A tag with its header and its size behind it. */
export function flvTag(type: number, milliseconds: number, ...body: (Uint8Array | number[])[]) {
  const data = concatBytes(body.map((part) => Uint8Array.from(part)));
  const header = new Uint8Array(11);
  writeUint32(data.length, header, 0);
  writeUint32(milliseconds << 8, header, 4);
  header[0] = type;
  header[7] = milliseconds >>> 24;
  const size = new Uint8Array(4);
  writeUint32(header.length + data.length, size);
  return concatBytes([header, data, size]);
}

export const flvHeader = Uint8Array.of(0x46, 0x4c, 0x56, 1, 5, 0, 0, 0, 9, 0, 0, 0, 0);

/** Tags have no times below zero, where films with reordered pictures begin. */
const DEFAULT_START_MS = 100;

/** How video tags name their codec: by a number, or by the text of the enhanced form. */
export type VideoTagForm = number | "hvc1" | "av01";

/** An FLV file of a film's samples, with AAC at 48 kHz in stereo. */
export function writeFlv(
  film: CutSamples,
  form: VideoTagForm,
  startMs = DEFAULT_START_MS,
): Uint8Array {
  const toMs = (time: number, timescale: number) => Math.round((time * 1000) / timescale);
  const video = film.video.map(({ units, key, dts, cts }) => {
    const data =
      form === 13 || form === "av01" ? units.map(({ data }) => data) : units.flatMap(withLength);
    const head = videoHead(form, key, 1, toMs(cts, film.videoTimescale));
    return {
      time: toMs(dts, film.videoTimescale) + startMs,
      type: FlvTagType.VIDEO,
      body: [head, ...data],
    };
  });
  const audio = film.audio.map(({ unit, dts }) => {
    const time = toMs(dts, film.audioTimescale) + startMs;
    return { time, type: FlvTagType.AUDIO, body: [[0xaf, 1], unit] };
  });
  return concatBytes([
    flvHeader,
    flvTag(FlvTagType.VIDEO, 0, videoHead(form, true, 0, 0), film.decConf),
    ...(audio.length > 0 ? [flvTag(FlvTagType.AUDIO, 0, [0xaf, 0, 0x11, 0x90])] : []),
    ...[...video, ...audio]
      .sort((a, b) => a.time - b.time)
      .map(({ time, type, body }) => flvTag(type, time, ...body)),
  ]);
}

function videoHead(form: VideoTagForm, key: boolean, packetType: number, cts: number): number[] {
  const frameType = key ? 1 : 2;
  const offset = [cts >> 16, cts >> 8, cts];
  if (typeof form === "number") return [(frameType << 4) | form, packetType, ...offset];
  const name = Array.from(form, (character) => character.charCodeAt(0));
  const hasOffset = form === "hvc1" && packetType === 1;
  return [0x80 | (frameType << 4) | packetType, ...name, ...(hasOffset ? offset : [])];
}

export function withLength({ data }: { data: Uint8Array }): Uint8Array[] {
  const length = new Uint8Array(4);
  writeUint32(data.length, length);
  return [length, data];
}
