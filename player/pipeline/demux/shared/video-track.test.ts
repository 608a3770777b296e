import { expect, test } from "vitest";
import { Logger } from "#logging";
import { CodecType } from "#player/base";
import { createVideoTrack } from "../../records/tracks.ts";
import { VideoTrackHelper } from "./video-track.ts";

const { h264, hevc, qrx4, vvc, av1 } = CodecType;

interface Case {
  codecType: CodecType;
  wasmDecoderEnabled?: boolean;
  preferDecoder?: "wasm";
  /** What the browser decodes. */
  supported?: boolean;
  enabled?: boolean;
  active: boolean;
  outputRaw?: boolean;
}

test.each<Case>([
  { codecType: h264, active: true },
  { codecType: h264, enabled: false, active: false },
  { codecType: hevc, supported: true, active: true, outputRaw: false },
  {
    codecType: hevc,
    supported: true,
    wasmDecoderEnabled: true,
    preferDecoder: "wasm",
    active: true,
    outputRaw: true,
  },
  { codecType: hevc, wasmDecoderEnabled: true, active: true, outputRaw: true },
  { codecType: hevc, active: false },
  { codecType: qrx4, wasmDecoderEnabled: true, active: true, outputRaw: true },
  { codecType: qrx4, supported: true, active: false, outputRaw: false },
  { codecType: vvc, wasmDecoderEnabled: true, enabled: false, active: false },
  { codecType: av1, supported: true, active: true, outputRaw: false },
  { codecType: av1, wasmDecoderEnabled: true, active: false },
])("%j", ({ codecType, supported, enabled, active, outputRaw, ...settings }) => {
  const track = createVideoTrack(0);
  track.codecType = codecType;
  const config = { maxAudioFramesDrift: 5, maxRemuxBufferSec: 1, ...settings };
  const types = { hevc: supported, av1: supported };
  VideoTrackHelper.onCodecDetected(new Logger(), track, config, types, enabled);
  expect(track).toMatchObject({ active });
  expect(track.outputRaw).toBe(outputRaw);
});
