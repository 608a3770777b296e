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

/** What every new source starts anew. Fields stand under the folder that writes them. */
class SourceState {
  // owner/, from the description of the source. The media may correct container and codec.
  box: MediaBox = MediaBox.unknown;
  srcType: SrcType = SrcType.OTHERS;
  /** Of the video. */
  codecType: CodecType = CodecType.unknown;
  /** Made of fragments. */
  multipart?: boolean = undefined;
  stereoType?: StereoType = undefined;
  /** What the source offered, and what of it can be decoded. */
  mixContainerInput?: MediaBox[] = undefined;
  mixCodecInput?: CodecType[] = undefined;
  mixCodecAvailable?: { [Codec in CodecType]?: Decoder } = undefined;
  /** When the live programme began, in ms since 1970. */
  liveStartTime = 0;
  /** Remux whole groups of pictures; a recovery rule may turn it on. */
  gopRemux = false;
  /** Frames counted by the software renderer. */
  videoPlaybackQuality?: VideoPlaybackQuality = undefined;

  // core/, and core-host.ts, which chooses among the cores
  coreType: CoreType = CoreType.unknown;
  decoder: Decoder = Decoder.buildin;
  mainThreadRendering?: boolean = undefined;
  /** Codec string of the audio buffer; a recovery rule may change it. */
  audioCodec = "";
  /** The media source is of the managed kind. */
  mms = false;
  /** The limits of downloading ahead follow from the media, unless the caller has set them. */
  lazyLoadAuto = true;
  /** Buffered seconds below which downloading goes on, and at which it pauses. */
  lazyLoadRecoverDuration = aheadLimits.recover;
  lazyLoadMaxDuration = aheadLimits.max;
  /** Serial number of the next seek. */
  seekingId = 1;
  preloadStat: PreloadStat = "none";
  /** A live programme that has ended: what came of it plays to its end. */
  isOver = false;

  // stream/
  /** A media download is running. */
  isNetworkInUse = false;
  isVeskSlice = false;
  /** Sound comes as a stream of its own. */
  avSeparated = false;
  /** Where a single source can be entered. */
  keyframes: KeyframeEntry[] = [];
  /** An FLV level did not start at the key frame that was asked for. */
  flvAbrNotAligned = false;
  /** When the live programme ended, in ms since 1970. */
  liveEndTime = Number.POSITIVE_INFINITY;
  /** Wanted position, in ms after its beginning, and how playlists are asked for it. */
  liveShiftOffset?: number = undefined;
  liveShiftVesk2Params: LiveShiftParams = { paramName: "offset", time: 0 };

  // net/
  /** Hosts that something of the source has come from. */
  knownHosts = new Set<string>();

  // fallback/
  recoverSwapRemux = false;
  /** HEVC goes to the software decoder, after the element failed. */
  hevcFallbackWasm = false;
  /** When a live stream was last connected again because it was silent, on the page's clock in ms. */
  silentAt = Number.NEGATIVE_INFINITY;

  // stats/
  firstFrameLoaded = false;

  // The software decoder, #player/decode
  wasmDecoder?: WasmDecoder = undefined;
  wasmSimd?: boolean = undefined;
  /** How many. */
  wasmThreads?: number = undefined;
  /** The cache that served the decoder, or "none". */
  wasmLibHitCache?: string = undefined;
  /** Pictures that wait to be drawn. */
  frameBufLen = 0;
}

/**
 * The state that all parts of a kernel share, not statistics: what is known of the source that is being
 * played, and of how it is played. Every part reads it; the groups of fields say who writes them.
 */
export class KernelStat extends SourceState {
  // owner/, from the caller's settings and the description of the source
  /** The media element shall play the address itself. */
  native = false;
  /** Absent while nobody knows. Playlists and media know better, so `stream/` and `core/` correct it. */
  isLive?: boolean;
  srcMeta?: SourceMeta;
  demuxerType?: DemuxerType;
  autoPlaybackRateConf?: PlaybackRateConfig;
  /** One that runs already, for the first feeder to take. */
  muxWorker?: Worker;

  // owner/, from the caller's settings, and fallback/
  /** The pipeline runs in a worker. */
  webWorker = true;
  detectNaluStartCode?: boolean;

  // The software decoder, and fallback/
  wasmThreadsEnabled?: boolean;

  // net/
  /** The browser's own fetch is used, since that of the page has failed. The caller may say so too. */
  preferNativeLoader?: boolean;

  // stats/
  readonly retryInfo = new RetryRecord();

  // Through the methods below
  private startSec = -1;
  private shiftType: LiveShiftType = LiveShiftType.NONE;
  private isShifted = false;

  /** Where the next media shall begin, in seconds; -1 when the source itself says. */
  get startFromSec(): number {
    return this.startSec;
  }

  startFrom(sec: number): void {
    this.startSec = sec;
  }

  /** It has been used, or doesn't hold any more. */
  forgetStart(): void {
    this.startSec = -1;
  }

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
