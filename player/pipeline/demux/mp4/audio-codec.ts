import { AudioConfigSource, CodecType, readUint16 } from "#player/base";
import { AacParser } from "../../codecs/aac/aac-parser.ts";
import { MpegAudioParser } from "../../codecs/mpeg-audio.ts";
import type { AudioSample } from "../../records/samples.ts";
import type { AudioTrack } from "../../records/tracks.ts";
import { addAacPrivateData } from "../shared/aac-private-data.ts";
import { Mp4BoxReader } from "./box-reader.ts";
import { type LoadedBox, readOptional } from "./boxes.ts";
import { takeBitrates } from "./codec-boxes.ts";
import { type CodecContext, TAG } from "./codec-context.ts";
import { type Descriptor, Mp4DescriptorParser } from "./descriptors.ts";
import type { Mp4SampleRef, Mp4SampleTable } from "./sample-table.ts";

/** Bytes of an AudioSampleEntry in front of its boxes, by version; the later ones are QuickTime's. */
const entryHeadSizes = [28, 44, 64];

/** Hz: RFC 7845, 4. */
const OPUS_RATE = 48000;

/** objectTypeIndication of ISO/IEC 14496-1, Table 5. */
const codecsByIndication: ReadonlyMap<number, CodecType> = new Map([
  [0x40, CodecType.aac],
  [0x66, CodecType.aac],
  [0x67, CodecType.aac],
  [0x68, CodecType.aac],
  [0x69, CodecType.mp3],
  [0x6b, CodecType.mp3],
]);

/** Reads how the sound of an MP4 is coded, and its frames. */
export class Mp4AudioCodec {
  /** Of the film that was described last. */
  isSupported = true;
  /** Encrypted frames may look like anything. */
  private isEncrypted = false;

  constructor(
    private readonly context: CodecContext,
    private readonly track: AudioTrack,
  ) {}

  isKnownEntry({ name }: { name: string }): boolean {
    if (name === "Opus") return this.context.typeSupported.opus === true;
    return name === "mp4a" || name === "enca";
  }

  /** Takes the track's codec from its sample entries; without a table there is no such track. */
  readDescription(table: Mp4SampleTable | undefined): void {
    const { logger } = this.context;
    const entries = table?.description.filter((entry) => this.isKnownEntry(entry)) ?? [];
    if (table) logger.i(TAG, `parse audio desc: ${table.description.at(0)?.name}`);
    if (table && entries.length === 0) logger.i(TAG, "audio codec unsupported");
    this.isSupported = entries.length > 0;
    this.isEncrypted = entries.some(({ name }) => name === "enca");
    for (const entry of entries) this.readSampleEntry(entry);
    // The frames of MPEG audio tell their rate themselves.
    const { codecType, samplerate } = this.track;
    if (codecType !== CodecType.mp3 && !samplerate) this.isSupported = false;
    this.limitTrack();
  }

  /** Keeps a track out that can't be played, also after a reset, which only knows what is wanted. */
  limitTrack(): void {
    if (!this.isSupported) this.track.active = false;
  }

  private readSampleEntry({ data }: LoadedBox): void {
    const version = readUint16(data, 8);
    this.readEntryBoxes(data.subarray(entryHeadSizes[Math.min(version, 2)]));
  }

  private readEntryBoxes(payload: Uint8Array, isInWave = false): void {
    const { track } = this;
    for (const box of Mp4BoxReader.readBoxes(payload)) {
      if (box.name === "esds") this.readCodec(Mp4BoxReader.esds(box));
      else if (box.name === "wave" && !isInWave) this.readEntryBoxes(box.data, true);
      else if (box.name === "btrt") {
        readOptional(this.context.logger, box, () => takeBitrates(track, box));
      } else if (box.name === "dOps") {
        track.codecType = CodecType.opus;
        track.codec = "opus";
        track.asc = undefined; // AAC that comes later is configured anew.
        track.channelCount = box.data[1];
        // The box tells the rate before encoding, if any. Opus always counts in this one.
        track.samplerate = OPUS_RATE;
      }
    }
  }

  private readCodec(descriptor: Descriptor | undefined): void {
    if (!descriptor) return;
    const { logger, emitter, transmuxData } = this.context;
    const { track } = this;
    const indication = Mp4DescriptorParser.getObjectTypeIndication(descriptor);
    const codecType = codecsByIndication.get(indication);
    if (!codecType) {
      logger.i(TAG, `audio codec unsupported: ${indication}`);
      this.isSupported = false;
      return;
    }
    track.codecType = codecType;
    const config = Mp4DescriptorParser.getAudioConfig(descriptor);
    if (codecType !== CodecType.aac || !config) return;
    const { ASC } = AudioConfigSource;
    AacParser.parseAudioConfig(logger, track, emitter, config, ASC, transmuxData?.audioCodec);
  }

  /** Appends the sample to the track, unless it holds no sound. */
  readSample(bytes: Uint8Array, { dts, duration, auxiliaryInfo }: Mp4SampleRef): void {
    const { logger, config } = this.context;
    const { track } = this;
    const isClearAac = track.codecType === CodecType.aac && !this.isEncrypted;
    if (isClearAac && this.isConfiguration(bytes)) return;
    if (track.codecType === CodecType.mp3) {
      // Later on it could only be damage.
      if (track.samplerate === 0 && !MpegAudioParser.isPlayable(bytes, 0)) {
        logger.w(TAG, "audio unsupported by the browser, disabled.");
        this.isSupported = false;
        this.limitTrack();
        return;
      }
      MpegAudioParser.appendMpegAudioFrame(track, bytes, 0, dts, 0);
      return;
    }
    let sample: AudioSample | undefined = {
      unit: bytes,
      dts,
      pts: dts,
      originDTS: dts,
      originPTS: dts,
      auxiliaryInfo,
      duration: duration || track.sampleDuration,
    };
    if (isClearAac && bytes[0] === 0xff && bytes[1] >> 4 === 0x0f) {
      logger.i(TAG, "adts header detected.");
      sample = AacParser.appendADTSFrame(logger, track, bytes, 0, dts, 0, dts)?.sample;
    } else track.samples.push(sample);
    if (sample) addAacPrivateData(logger, config, track, sample);
  }

  /** Some muxers repeat the AudioSpecificConfig as a sample. */
  private isConfiguration(bytes: Uint8Array): boolean {
    return bytes.length <= 2 || readUint16(bytes) === this.track.asc;
  }
}
