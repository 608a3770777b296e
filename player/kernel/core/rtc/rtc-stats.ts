import { isRecord } from "#player/base";
import { type JsonObject, numberOf, textOf } from "../../source/fields.ts";

/** From bytes a ms to kilobits of 1024 bits a second. */
const KILOBITS = 7.8125;

/** What a connection has received. Data rates are kbit/s, `speed` is bytes a second. */
export class RtcStats {
  totalReceive = 0;
  speed = 0;
  rtcRemoteAddress = "";
  rtcRemotePort = 0;
  width = 0;
  height = 0;
  audioCodec = "";
  videoCodec = "";
  audioChannelCount = 0;
  audioSampleRate = 0;
  videoDataRate = 0;
  audioDataRate = 0;
  /** Key frames. */
  key = 0;
  audioPacketsLost = 0;
  videoPacketsLost = 0;
  /** Seconds. */
  audioAvgJitterBufferDelay = 0;
  videoAvgJitterBufferDelay = 0;
}

/** The entries of a reading. */
interface RtcReading {
  forEach(visit: (entry: unknown) => void): void;
}

type Kind = "audio" | "video";

/** Reads the statistics of one connection, each time anew. */
export class RtcStatsParser {
  result = new RtcStats();
  /** The reading before. */
  private readonly last: { [K in Kind]: { bytes: number; timestamp: number } } = {
    audio: { bytes: 0, timestamp: 0 },
    video: { bytes: 0, timestamp: 0 },
  };

  parse(reading: RtcReading): RtcStats {
    const { result } = this;
    const entries = new Map<string, JsonObject>();
    reading.forEach((entry) => {
      if (isRecord(entry)) entries.set(textOf(entry.id), entry);
    });
    const all = [...entries.values()];
    const rates = { audio: 0, video: 0 };
    result.totalReceive = 0;
    for (const entry of all) {
      if (entry.type !== "inbound-rtp") continue;
      const kind = entry.kind ?? entry.mediaType;
      if (kind === "audio" || kind === "video") {
        rates[kind] = this.readRate(kind, entry);
        this.readTrack(kind, entry, entries.get(textOf(entry.codecId)) ?? {});
      }
      result.totalReceive += numberOf(entry.bytesReceived);
    }
    result.audioDataRate = Math.round(KILOBITS * rates.audio);
    result.videoDataRate = Math.round(KILOBITS * rates.video);
    result.speed = 1000 * (rates.audio + rates.video);
    this.readRemote(all, entries);
    return result;
  }

  /** Bytes a ms since the reading before; 0 for the first one. */
  private readRate(kind: Kind, entry: JsonObject): number {
    const bytes = numberOf(entry.bytesReceived);
    const timestamp = numberOf(entry.timestamp);
    const last = this.last[kind];
    this.last[kind] = { bytes, timestamp };
    const span = timestamp - last.timestamp;
    return last.timestamp > 0 && span > 0 ? (bytes - last.bytes) / span : 0;
  }

  private readTrack(kind: Kind, entry: JsonObject, codec: JsonObject): void {
    const { result } = this;
    const emitted = numberOf(entry.jitterBufferEmittedCount);
    const delay = emitted > 0 ? numberOf(entry.jitterBufferDelay) / emitted : 0;
    result[`${kind}PacketsLost`] = numberOf(entry.packetsLost);
    result[`${kind}AvgJitterBufferDelay`] = delay;
    result[`${kind}Codec`] = textOf(codec.mimeType) || result[`${kind}Codec`];
    if (kind === "audio") {
      result.audioChannelCount = numberOf(codec.channels) || result.audioChannelCount;
      result.audioSampleRate = numberOf(codec.clockRate) || result.audioSampleRate;
    } else {
      result.key = numberOf(entry.keyFramesDecoded);
      result.width = numberOf(entry.frameWidth) || result.width;
      result.height = numberOf(entry.frameHeight) || result.height;
    }
  }

  private readRemote(all: JsonObject[], entries: Map<string, JsonObject>): void {
    const transport = all.findLast(({ type }) => type === "transport");
    const pair =
      entries.get(textOf(transport?.selectedCandidatePairId)) ??
      all.find(({ type, selected }) => type === "candidate-pair" && selected === true);
    const remote = entries.get(textOf(pair?.remoteCandidateId));
    if (!remote) return;
    const { address, ip, ipAddress, port, portNumber } = remote;
    this.result.rtcRemoteAddress = textOf(address) || textOf(ip) || textOf(ipAddress);
    this.result.rtcRemotePort = numberOf(port) || numberOf(portNumber);
  }
}
