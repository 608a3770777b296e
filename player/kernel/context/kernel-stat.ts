import {
  CodecType,
  CoreType,
  Decoder,
  type DemuxerType,
  LiveShiftType,
  MediaBox,
  SrcType,
  type StereoType,
  UserAgentInfo,
  type WasmDecoder,
} from "#player/base";
import type { KeyframeEntry } from "#player/pipeline";
import type { PreloadStat } from "../bus/kernel-events.ts";
import { isHlsBox } from "../source/box.ts";
import type { SourceMeta } from "../source/media-desc.ts";
import { aheadLimitsFor } from "./ahead-limits.ts";
import type { PlaybackRateConfig } from "./config.ts";
import type { LiveShiftParams } from "./live-shift-params.ts";
import { RetryRecord } from "./retry-record.ts";

const aheadLimits = aheadLimitsFor(0);

/** What every new source starts anew. */
class SourceState {
  coreType: CoreType = CoreType.unknown;
  /** Of the video. */
  codecType: CodecType = CodecType.unknown;
  /** Remux whole groups of pictures. */
  gopRemux = false;
  /** Codec string of the audio buffer; a recovery rule may change it. */
  audioCodec = "";
  recoverSwapRemux = false;
  recoverSwapAudioCodec = false;
  box: MediaBox = MediaBox.unknown;
  /** The limits of downloading ahead follow from the media. */
  lazyLoadAuto = true;
  /** Buffered seconds below which downloading goes on, and at which it pauses. */
  lazyLoadRecoverDuration = aheadLimits.recover;
  lazyLoadMaxDuration = aheadLimits.max;
  firstFrameLoaded = false;
  /** Hosts that something of the source has come from. */
  knownHosts = new Set<string>();
  /** A media download is running. */
  isNetworkInUse = false;
  srcType: SrcType = SrcType.OTHERS;
  /** Frames counted by the software renderer. */
  videoPlaybackQuality?: VideoPlaybackQuality = undefined;
  /** What the source offered, and what of it can be decoded. */
  mixContainerInput?: MediaBox[] = undefined;
  mixCodecInput?: CodecType[] = undefined;
  mixCodecAvailable?: { [Codec in CodecType]?: Decoder } = undefined;
  /** Made of fragments. */
  multipart?: boolean = undefined;
  mainThreadRendering?: boolean = undefined;
  stereoType?: StereoType = undefined;
  decoder: Decoder = Decoder.buildin;
  wasmDecoder?: WasmDecoder = undefined;
  wasmSimd?: boolean = undefined;
  /** How many. */
  wasmThreads?: number = undefined;
  /** The cache that served the decoder, or "none". */
  wasmLibHitCache?: string = undefined;
  isVeskSlice = false;
  /** Sound comes as a stream of its own. */
  avSeparated = false;
  /** The media source is of the managed kind. */
  mms = false;
  /** HEVC goes to the software decoder, after the element failed. */
  hevcFallbackWasm = false;
  frameBufLen = 0;
  /** An FLV level did not start at the key frame that was asked for. */
  flvAbrNotAligned = false;
  /** A live programme that has ended: what came of it plays to its end. */
  isOver = false;
  /** Serial number of the next seek. */
  seekingId = 1;
  preloadStat: PreloadStat = "none";
  /** Where a single source can be entered. */
  keyframes: KeyframeEntry[] = [];
  liveShiftVesk2Params: LiveShiftParams = { paramName: "offset", time: 0 };
  /** When the live programme began, in ms since 1970. */
  liveStartTime = 0;
  /** When it ended, in the same unit. */
  liveEndTime = Number.POSITIVE_INFINITY;
  /** Wanted position, in ms after its beginning. */
  liveShiftOffset?: number = undefined;
}

/** What is known of the source that is being played, and of how it is played. */
export class KernelStat extends SourceState {
  /** The media element shall play the address itself. */
  native = false;
  /** Absent while nobody knows. */
  isLive?: boolean;
  /** Seconds; -1 for none. */
  startFromSec = -1;
  /** The pipeline runs in a worker. */
  webWorker = true;
  /** One that runs already, for the first feeder to take. */
  muxWorker?: Worker;
  srcMeta?: SourceMeta;
  demuxerType?: DemuxerType;
  wasmThreadsEnabled?: boolean;
  autoPlaybackRateConf?: PlaybackRateConfig;
  preferNativeLoader?: boolean;
  detectNaluStartCode?: boolean;
  readonly retryInfo = new RetryRecord();
  private shiftType: LiveShiftType = LiveShiftType.NONE;
  private isShifted = false;

  /** For a new source. What only this class names stays, but for time shift and start codes. */
  reset(detectNaluStartCode?: boolean): void {
    Object.assign(this, new SourceState());
    this.retryInfo.clear();
    this.shiftType = LiveShiftType.NONE;
    this.isShifted = false;
    this.detectNaluStartCode = detectNaluStartCode;
  }

  /** Only live playlists can be watched behind their edge, and not on mobile browsers. */
  get liveShiftType(): LiveShiftType {
    return this.isLive ? this.recordingType : LiveShiftType.NONE;
  }

  /** How a live playlist can be watched from its beginning, also when it is over. */
  get recordingType(): LiveShiftType {
    return isHlsBox(this.box) && !UserAgentInfo.mobile ? this.shiftType : LiveShiftType.NONE;
  }

  /** A recording that is asked for by time is followed to its end once more. */
  reopenRecording(): void {
    if (this.recordingType === LiveShiftType.VESK2) this.isLive = true;
  }

  set liveShiftType(type: LiveShiftType) {
    this.shiftType = type;
  }

  /** Playback is behind the live edge. */
  get liveShiftActive(): boolean {
    return this.liveShiftType !== LiveShiftType.NONE && this.isShifted;
  }

  set liveShiftActive(isShifted: boolean) {
    this.isShifted = isShifted;
  }
}
