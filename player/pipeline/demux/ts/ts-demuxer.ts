import {
  ChunkQueue,
  CodecType,
  DemuxerType,
  EngineConstants,
  isHevcLike,
  KEvents,
} from "#player/base";
import { SampleAesDecrypter } from "../../crypto/sample-aes.ts";
import type { DecryptData, TransmuxData, TransmuxStat } from "../../records/settings.ts";
import type { AudioTrack, VideoTrack } from "../../records/tracks.ts";
import type { BaseDemuxer, RemuxParams } from "../shared/base-demuxer.ts";
import { describeUnsupported, VideoTrackHelper } from "../shared/video-track.ts";
import { AccessUnitDemuxer } from "./access-units.ts";
import { AudioReader } from "./audio-reader.ts";
import { findPackets, PACKET_SIZE, PacketAligner } from "./packets.ts";
import { PesGatherer } from "./pes.ts";
import { ProgramClock } from "./program-clock.ts";
import { readProgramMap, readProgramMapPid, SectionGatherer } from "./program-tables.ts";

const TAG = "ts-demuxer";
/** Bytes of packets that wait for the program map, and of those that go when there are more. */
const MAX_EARLY_SIZE = 11_000 * PACKET_SIZE;
const EARLY_PART_SIZE = 1000 * PACKET_SIZE;
/** Where the first packet may begin, at most. */
const MAX_SYNC_OFFSET = 1000;
const PAT_PID = 0;
const SDT_PID = 17;
const NULL_PID = 8191;

/** Reads MPEG-2 transport streams: ISO/IEC 13818-1. */
export class TsDemuxer extends AccessUnitDemuxer {
  /** Four packets. */
  static readonly probeSize = 4 * PACKET_SIZE;
  /** Whole packets only. */
  readonly minChunkSize = PACKET_SIZE;
  /** Whole packets and whole AES blocks. */
  readonly encryptedChunkSize = 4 * PACKET_SIZE;
  protected readonly demuxerType = DemuxerType.TS;

  private programMapPid = -1;
  private isProgramKnown = false;
  /** What came before the program map, which alone tells what it is. */
  private readonly earlyPackets = new ChunkQueue();
  private readonly aligner = new PacketAligner(() =>
    this.emitParsingError("TS packet did not start with 0x47", false),
  );
  private readonly associations = new SectionGatherer();
  private readonly programMaps = new SectionGatherer();
  private readonly videoPes = new PesGatherer();
  private readonly audioPes = new PesGatherer();
  private readonly clock = new ProgramClock();
  private readonly stat: TransmuxStat = { aacOverhead: 0, unknownTSPacketCount: 0 };
  private readonly audioReader = new AudioReader(
    this.logger,
    this.emitter,
    this.config,
    this.stat,
    () => this.endDescription(),
    () => this.switchSoundOff(),
  );
  /** Of a stream that the browser can't play. */
  private refusedPid = -1;
  private sampleAes: SampleAesDecrypter | undefined;

  constructor(...settings: ConstructorParameters<typeof BaseDemuxer>) {
    super(...settings);
    this.initTracks(undefined, EngineConstants.MPEG_TIMESCALE);
  }

  /** Whether three packets in a row begin with the sync byte. */
  static probe(bytes: Uint8Array): boolean {
    return findPackets(bytes, 0, Math.min(MAX_SYNC_OFFSET, bytes.length - 3 * PACKET_SIZE)) >= 0;
  }

  setDecryptData({ method, key, iv }: DecryptData): void {
    const { logger, config } = this;
    this.sampleAes =
      method === "SAMPLE-AES" && key && iv
        ? new SampleAesDecrypter(logger, config, { key, iv })
        : undefined;
  }

  override resetInitSegment(transmuxData: TransmuxData): void {
    this.isProgramKnown = false;
    this.earlyPackets.clear();
    this.aligner.reset();
    this.programMapPid = -1;
    this.associations.clear();
    this.programMaps.clear();
    this.videoPes.clear();
    this.audioPes.clear();
    this.clock.reset();
    this.audioReader.reset();
    this.refusedPid = -1;
    this.initTracks(transmuxData.duration, EngineConstants.MPEG_TIMESCALE);
    super.resetInitSegment(transmuxData);
    transmuxData.stat = this.stat;
  }

  protected take(data: Uint8Array, fragEnd: boolean, { contiguous }: RemuxParams): void {
    this.isContiguous = contiguous;
    if (data.length === 0 && fragEnd) {
      this.flush();
      this.emitParsed();
      return;
    }
    for (const packets of this.aligner.align(data)) this.readPackets(packets);
    if (fragEnd) {
      this.aligner.reset();
      this.endStreams();
      this.remuxTracks(true);
      this.emitParsed();
      return;
    }
    this.takeVideoPes(false);
    this.takeAudioPes();
    if (!this.isTrackMissing && !this.config.gopRemux) this.remuxTracks(false);
  }

  override flush(): void {
    this.endStreams();
    super.flush();
  }

  /** Takes what the streams have gathered: no more bytes follow for now. */
  private endStreams(): void {
    this.takeVideoPes(true);
    this.endVideo();
    this.takeAudioPes();
  }

  protected override callRemuxer(
    audio: AudioTrack,
    video: VideoTrack,
    flush: boolean,
    type: DemuxerType,
  ): void {
    // The samples of other codecs are never encrypted.
    if (audio.codecType === CodecType.aac) this.sampleAes?.decryptAacSamples(audio.samples);
    if (video.codecType === CodecType.h264) this.sampleAes?.decryptAvcSamples(video.samples);
    super.callRemuxer(audio, video, flush, type);
  }

  private readPackets(data: Uint8Array): void {
    const { stat, earlyPackets, videoPes, audioPes } = this;
    let videoPid = this.videoTrack.pid;
    let audioPid = this.audioTrack.pid;
    for (let start = 0; start < data.length; start += PACKET_SIZE) {
      const end = start + PACKET_SIZE;
      const isUnitStart = (data[start + 1] & 0x40) !== 0;
      const pid = ((data[start + 1] & 0x1f) << 8) | data[start + 2];
      const hasAdaptationField = (data[start + 3] & 0x20) !== 0;
      const payload = start + (hasAdaptationField ? 5 + data[start + 4] : 4);
      if (payload >= end) continue;

      if (pid === videoPid) {
        if (isUnitStart) {
          this.takeVideoPes(true);
          videoPes.begin();
        }
        videoPes.add(data, payload, end);
      } else if (pid === audioPid) {
        if (isUnitStart) {
          this.takeAudioPes();
          audioPes.begin();
        }
        audioPes.add(data, payload, end);
      } else if (pid === PAT_PID) {
        const section = this.associations.add(data.subarray(payload, end), isUnitStart);
        if (section) this.programMapPid = readProgramMapPid(section);
      } else if (pid === this.programMapPid) {
        const section = this.programMaps.add(data.subarray(payload, end), isUnitStart);
        if (section && !this.takeProgramMap(section)) return;
        videoPid = this.videoTrack.pid;
        audioPid = this.audioTrack.pid;
        const early = this.isProgramKnown && earlyPackets.getView(earlyPackets.unreadLen);
        if (early) this.readPackets(early);
      } else if (pid !== SDT_PID && pid !== NULL_PID) {
        if (this.isProgramKnown) stat.unknownTSPacketCount++;
        else this.keepEarlyPacket(data.subarray(start, end));
      }
    }
  }

  private keepEarlyPacket(packet: Uint8Array): void {
    const { earlyPackets } = this;
    if (earlyPackets.unreadLen >= MAX_EARLY_SIZE) earlyPackets.skip(EARLY_PART_SIZE);
    earlyPackets.put(packet);
  }

  private takeVideoPes(isEnded: boolean): void {
    const pes = this.videoPes.take(this.logger, isEnded);
    if (pes) this.readVideo(this.clock.unwrap(pes));
  }

  private takeAudioPes(): void {
    const pes = this.audioPes.take(this.logger, false);
    if (!pes || !this.audioTrack.active) return;
    const timed = this.clock.unwrap(pes);
    this.audioReader.read(timed, this.audioTrack, this.transmuxData?.audioCodec);
  }

  /** The pictures go on alone, if there are any. */
  private switchSoundOff(): void {
    const { logger, audioTrack, videoTrack } = this;
    logger.w(TAG, "audio unsupported by the browser, disabled.");
    this.refusedPid = audioTrack.pid;
    audioTrack.active = false;
    audioTrack.pid = -1;
    if (videoTrack.pid < 0) this.emitParsingError("no track found");
  }

  /** Answers whether there is anything to read. */
  private takeProgramMap(section: Uint8Array): boolean {
    const { logger, typeSupported, audioTrack } = this;
    const support = { ...typeSupported, sampleAes: this.sampleAes !== undefined };
    const map = readProgramMap(logger, section, support);
    if (!map) return true;
    if (map.audioPid < 0 && map.videoPid < 0) {
      this.emitParsingError("no track found");
      return false;
    }
    const isNew = !this.isProgramKnown;
    if (isNew) {
      const duration = this.transmuxData?.duration;
      this.emitter.emit(KEvents.METADATA, duration ? { duration } : {});
    }
    this.isProgramKnown = true;
    if (map.videoPid > 0) this.takeVideoStream(map.videoPid, map.videoCodec);
    const hasVideo = map.videoPid > 0 || map.hasOtherVideo;
    if (isNew && hasVideo && this.videoTrack.pid < 0 && this.videoWanted !== false)
      this.emitter.emit(KEvents.VIDEO_CODEC_DETECTED, describeUnsupported());
    if (map.audioPid > 0) {
      if (audioTrack.codecType !== map.audioCodec && audioTrack.codecType !== CodecType.unknown) {
        this.takeAudioPes();
        this.endDescription();
      }
      audioTrack.active = map.audioPid !== this.refusedPid && (this.audioWanted ?? true);
      if (audioTrack.active) audioTrack.pid = map.audioPid;
      audioTrack.codecType = map.audioCodec;
    }
    return true;
  }

  private takeVideoStream(pid: number, codec: CodecType): void {
    const { logger, config, typeSupported, videoTrack: track } = this;
    const isNew = track.codecType !== codec;
    if (isNew && track.codecType !== CodecType.unknown) this.endVideoCodec();
    track.codecType = codec;
    // What decodes HEVC is not decided anew in the middle of the stream.
    if (isNew || !isHevcLike(codec)) {
      VideoTrackHelper.onCodecDetected(logger, track, config, typeSupported, this.videoWanted);
    }
    track.pid = track.active ? pid : -1;
  }

  /** The stream goes on in another codec. */
  private endVideoCodec(): void {
    this.takeVideoPes(true);
    this.endVideo();
    this.endDescription();
    this.videoTrack.decConf = undefined;
    this.videoTrack.outputRaw = false;
    this.hasStarted = false;
  }
}
