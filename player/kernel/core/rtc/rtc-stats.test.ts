import { expect, test } from "vitest";
import { RtcStatsParser } from "./rtc-stats.ts";

/** A reading `ms` after the first, with so many bytes of video and of sound. */
function reading(ms: number, video: number, audio: number) {
  const timestamp = 1_000_000 + ms;
  return [
    { type: "inbound-rtp", id: "v", kind: "video", bytesReceived: video, codecId: "cv", timestamp },
    {
      type: "inbound-rtp",
      id: "a",
      mediaType: "audio",
      bytesReceived: audio,
      codecId: "ca",
      timestamp,
      jitterBufferDelay: 6,
      jitterBufferEmittedCount: 100,
    },
    { type: "codec", id: "cv", mimeType: "video/VP8" },
    { type: "codec", id: "ca", mimeType: "audio/opus", channels: 2, clockRate: 48_000 },
    { type: "transport", id: "t", selectedCandidatePairId: "p" },
    { type: "candidate-pair", id: "p", remoteCandidateId: "r" },
    { type: "remote-candidate", id: "r", ip: "10.0.0.1", port: 5000 },
  ];
}

test("rates come from two readings, the rest from each", () => {
  const parser = new RtcStatsParser();
  expect(parser.parse(reading(0, 1000, 500))).toMatchObject({
    totalReceive: 1500,
    speed: 0,
    videoDataRate: 0,
    audioAvgJitterBufferDelay: 0.06,
    videoCodec: "video/VP8",
    audioCodec: "audio/opus",
    audioChannelCount: 2,
    rtcRemoteAddress: "10.0.0.1",
    rtcRemotePort: 5000,
  });
  expect(parser.parse(reading(1000, 126_000, 500))).toMatchObject({
    totalReceive: 126_500,
    speed: 125_000,
    videoDataRate: 977,
    audioDataRate: 0,
  });
});
