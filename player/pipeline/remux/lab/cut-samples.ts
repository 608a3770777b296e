import { execFile } from "node:child_process";
import { readFile } from "node:fs/promises";
import { promisify } from "node:util";
import { readUint32 } from "../../io/bytes.ts";
import type { AudioSample, VideoSample, VideoUnit } from "../../records/samples.ts";

const run = promisify(execFile);

/** The samples of an MP4 with one H.264 and one AAC track, placed by ffprobe. */
export interface CutSamples {
  video: VideoSample[];
  audio: AudioSample[];
  videoTimescale: number;
  audioTimescale: number;
  decConf: Uint8Array;
}

interface ProbedPacket {
  codec_type: string;
  pts: number;
  dts: number;
  pos: string;
  size: string;
  flags: string;
}

export async function cutSamples(file: string): Promise<CutSamples> {
  const bytes = new Uint8Array(await readFile(file));
  const { packets, streams } = await probe(file);
  const timescale = (type: string) =>
    Number(streams.find((stream) => stream.codec_type === type)?.time_base.split("/")[1]);
  const video: VideoSample[] = [];
  const audio: AudioSample[] = [];
  for (const { codec_type, pts, dts, pos, size, flags } of packets) {
    const data = bytes.subarray(Number(pos), Number(pos) + Number(size));
    const times = { pts, dts, originDTS: dts, originPTS: pts };
    if (codec_type === "audio") {
      audio.push({ unit: data, ...times });
    } else {
      const key = flags.startsWith("K");
      video.push({ units: splitUnits(data), cts: pts - dts, key, size: data.length, ...times });
    }
  }
  return {
    video,
    audio,
    videoTimescale: timescale("video"),
    audioTimescale: timescale("audio"),
    decConf: findBox(bytes, "avcC"),
  };
}

async function probe(file: string): Promise<{
  packets: ProbedPacket[];
  streams: { codec_type: string; time_base: string }[];
}> {
  const { stdout } = await run(
    "ffprobe",
    ["-v", "error", "-show_packets", "-show_streams", "-of", "json", file],
    { maxBuffer: 2 ** 28 },
  );
  return JSON.parse(stdout);
}

function splitUnits(data: Uint8Array): VideoUnit[] {
  const units: VideoUnit[] = [];
  for (let at = 0; at < data.length; ) {
    const start = at + 4;
    at = start + readUint32(data, at);
    units.push({ type: data[start] & 31, data: data.subarray(start, at) });
  }
  return units;
}

function findBox(bytes: Uint8Array, type: string): Uint8Array {
  const at = Buffer.from(bytes.buffer).indexOf(type);
  return bytes.subarray(at + 4, at - 4 + readUint32(bytes, at - 4));
}
