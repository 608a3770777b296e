import {
  CodecType,
  DemuxerType,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  readAscii,
  readUint16,
  readUint32,
  readUint64,
} from "#player/base";
import { Av1ObuParser } from "../../codecs/av1/obu.ts";
import type { Av1Obu } from "../../codecs/shared/records.ts";
import { Av1ObuType } from "../../codecs/shared/unit-types.ts";
import type { TransmuxData } from "../../records/settings.ts";
import { UnindexedDemuxer } from "../shared/unindexed-demuxer.ts";
import { VideoTrackHelper } from "../shared/video-track.ts";

const TAG = "ivf-demuxer";
const SIGNATURE = "DKIF";
const SIGNATURE_SIZE = 8;
const HEADER_SIZE = 32;
const FRAME_HEADER_SIZE = 12;

type Step = "signature" | "header" | "frame header" | "frame";

/**
 * IVF, the simplest of containers: a file header, then frames behind headers of their own. All
 * numbers are little-endian. Carries AV1 and no sound.
 */
export class IvfDemuxer extends UnindexedDemuxer {
  static readonly probeSize = SIGNATURE_SIZE;
  protected readonly demuxerType = DemuxerType.IVF;

  private step: Step = "signature";
  /** Bytes that the step takes. */
  private stepSize = SIGNATURE_SIZE;
  /** Of the current frame, in units of the track. */
  private time = 0;
  /** Units of the track in one of the file's. */
  private timeScale = 1;
  private obuContext = Av1ObuParser.createCtx();
  /** The bytes at hand are no IVF that can be read, which was reported. */
  private isRefused = false;

  static probe(bytes: Uint8Array): boolean {
    return bytes.length > SIGNATURE.length && readAscii(bytes, 0, SIGNATURE.length) === SIGNATURE;
  }

  override resetInitSegment(transmuxData: TransmuxData): void {
    this.initTracks();
    super.resetInitSegment(transmuxData);
    this.videoTrack.active = this.videoWanted !== false;
    this.audioTrack.active = false;
    this.obuContext = Av1ObuParser.createCtx();
    this.time = 0;
    this.timeScale = 1;
    this.expect("signature", SIGNATURE_SIZE);
  }

  protected take(data: Uint8Array, fragEnd: boolean): void {
    this.isRefused = false;
    this.queue.put(data);
    for (;;) {
      const bytes = this.queue.getView(this.stepSize);
      if (!bytes) break;
      this.read(bytes);
    }
    this.remuxTracks(fragEnd);
  }

  private expect(step: Step, size: number): void {
    this.step = step;
    this.stepSize = size;
  }

  private read(bytes: Uint8Array): void {
    switch (this.step) {
      case "signature":
        this.readSignature(bytes);
        break;
      case "header":
        this.readHeader(bytes);
        break;
      case "frame header":
        this.time = readUint64(bytes, 4, true) * this.timeScale;
        this.expect("frame", readUint32(bytes, 0, true));
        break;
      case "frame":
        this.readFrame(bytes);
        this.expect("frame header", FRAME_HEADER_SIZE);
    }
  }

  private readSignature(bytes: Uint8Array): void {
    const headerSize = readUint16(bytes, 6, true);
    if (IvfDemuxer.probe(bytes) && headerSize >= HEADER_SIZE) {
      this.expect("header", headerSize - SIGNATURE_SIZE);
    } else {
      this.refuse(ErrorDetails.REMUX_ERROR, "ivf start code error");
    }
  }

  /** What follows the signature. */
  private readHeader(bytes: Uint8Array): void {
    const fourCC = readAscii(bytes, 0, 4);
    if (fourCC !== "AV01") {
      this.refuse(ErrorDetails.UNSUPPORTED, `ivf ${fourCC} unsupported`);
      return;
    }
    const { videoTrack: track } = this;
    track.codecType = CodecType.av1;
    track.codedWidth = readUint16(bytes, 4, true);
    track.codedHeight = readUint16(bytes, 6, true);
    const rate = readUint32(bytes, 8, true);
    const scale = readUint32(bytes, 12, true);
    const frameCount = readUint32(bytes, 16, true);
    this.logger.i(
      TAG,
      `head. w: ${track.codedWidth} h: ${track.codedHeight} ` +
        `rate: ${rate} scale: ${scale} frames: ${frameCount}`,
    );
    if (rate > 0 && scale > 0) {
      // rate / scale units are a second: a quotient that MP4, with whole units, cannot say.
      track.inputTimescale = rate;
      this.timeScale = scale;
    } else {
      this.refuse(ErrorDetails.REMUX_ERROR, `ivf head den: ${rate} ${scale}`);
    }
    track.duration = frameCount * this.timeScale;
    this.emitter.emit(KEvents.METADATA, {
      duration: track.duration / track.inputTimescale,
      keyframes: [{ time: 0, position: 0 }],
    });
    this.expect("frame header", FRAME_HEADER_SIZE);
  }

  private readFrame(bytes: Uint8Array): void {
    const { time, obuContext: context } = this;
    const obus = Av1ObuParser.parseOBU(bytes, context);
    if (obus.length === 0) return;
    if (obus.some(({ obu_type: type }) => type === Av1ObuType.AV1_OBU_SEQUENCE_HEADER)) {
      const { logger, videoTrack, config, typeSupported, videoWanted } = this;
      VideoTrackHelper.onAV1Detected(logger, videoTrack, config, typeSupported, videoWanted);
      VideoTrackHelper.updateAV1Track(logger, videoTrack, context.sh);
    }
    this.pushVideoSample({
      units: obus.map(({ data }) => ({ type: 0, data })),
      dts: time,
      pts: time,
      originDTS: time,
      originPTS: time,
      cts: 0,
      key: obus.some(isKeyFrame),
      size: obus.reduce((size, { data }) => size + data.length, 0),
    });
  }

  /** Reading goes on, but damaged data would raise an error for every few bytes. */
  private refuse(details: ErrorDetails, reason: string): void {
    if (!this.isRefused) this.emitError(ErrorTypes.MUX_ERROR, details, reason);
    this.isRefused = true;
  }
}

function isKeyFrame({ content }: Av1Obu): boolean {
  return content !== undefined && "keyframe" in content && content.keyframe;
}
