import {
  CodecType,
  type Destroyable,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  LiveShiftType,
  raiseError,
  TrackType,
} from "#player/base";
import type { KernelEvents } from "../../bus/kernel-events.ts";
import { PlaylistLevel } from "../../source/level.ts";
import { describeMedia } from "./describe-media.ts";
import type { DownloadControl } from "./download-control.ts";
import type { FrameSteps } from "./frame-steps.ts";
import type { InitGate } from "./init-gate.ts";
import type { LevelSwitches } from "./level-switches.ts";
import type { MseCore } from "./mse-core.ts";

const TAG = "kernel-base-mse";

/** These decoders tell the format of the picture themselves. */
const selfDescribing: CodecType[] = [CodecType.qrx30, CodecType.bvc2];

type Core = Pick<
  MseCore<"evt" | "lctx" | "liveTime" | "loadRec" | "logger" | "mse" | "stat" | "video">,
  "canvas" | "context" | "emit" | "mediaInfo" | "transmuxer"
>;

interface Parts {
  gate: InitGate;
  switches: LevelSwitches;
  frames: FrameSteps;
  downloads: DownloadControl;
}

/** Takes in what the pipeline makes of a stream: its description, its segments and its length. */
export class StreamIntake {
  private readonly context: Core["context"];

  /** `onDescribed` is called when the element can be fed. */
  constructor(
    private readonly core: Core,
    private readonly parts: Parts,
    private readonly onDescribed: () => void,
  ) {
    this.context = core.context;
  }

  listen(): Destroyable[] {
    const bus = this.context.evt.as("core");
    const { frames } = this.parts;
    return [
      bus.on(KEvents.PARSING_DATA, (data) => this.onParsing(data)),
      bus.on(KEvents.PARSING_INIT_SEGMENT, (info) => this.onInitSegment(info)),
      bus.on(KEvents.LOAD_END, (end) => this.onLoadEnd(end)),
      bus.on(KEvents.METADATA, (metadata) => this.onMetadata(metadata)),
      bus.on(KEvents.VIDEO_FRAME_INFO, ({ videoFramesInfo }) => frames.onFrames(videoFramesInfo)),
      bus.on(KEvents.LEVEL_UPDATED, (info) => this.onLevelUpdated(info)),
      bus.on(KEvents.AUDIO_TRACK_UPDATED, (info) => this.onAudioTrackUpdated(info)),
    ];
  }

  private onInitSegment(payload: KernelEvents["parsingInitSegment"]): void {
    const { context } = this;
    const { lctx, stat, mse } = context;
    const tracks = this.parts.gate.describe(payload.tracks);
    if (!tracks) return;
    payload.tracks = tracks;
    const { current } = lctx;
    if (current && !current.codec && tracks.video) current.codec = tracks.video.codec;
    this.parts.switches.onInitSegment();

    const info = describeMedia(tracks);
    info.videoDecoder = stat.decoder;
    stat.codecType = info.videoCodecType ?? CodecType.unknown;
    stat.audioCodec = current?.audioCodec ?? "";
    if (current) {
      const { videoBitrate, audioBitrate, videoMaxBitrate } = info;
      const { audioMaxBitrate } = tracks.audio?.metadata ?? {};
      if (!current.bitrate && videoBitrate && audioBitrate)
        current.bitrate = videoBitrate + audioBitrate;
      if (!current.maxBitrate && videoMaxBitrate && audioMaxBitrate)
        current.maxBitrate = videoMaxBitrate + audioMaxBitrate;
    }
    this.core.mediaInfo = info;
    this.core.canvas?.setMediaInfo({ ...info });
    if (!selfDescribing.includes(stat.codecType)) this.core.emit(KEvents.MEDIA_INFO, info);
    this.context.logger.i(TAG, "mediainfo", info);

    mse?.trackInfo(payload);
    this.onDescribed();
    this.deliver(this.parts.gate.pass());
  }

  private onParsing(data: KernelEvents["parsingData"]): void {
    if (data.expired) return;
    this.deliver(this.parts.gate.pass(data));
  }

  private deliver(media: KernelEvents["parsingData"][]): void {
    const { mse, liveTime, loadRec, video } = this.context;
    for (const data of media) {
      mse?.mediaSegment(data.segments);
      for (const segment of data.segments)
        if (segment.type === TrackType.VIDEO && !video.seeking)
          this.parts.switches.onPictures(segment);
      liveTime.onParsing(data);
      loadRec.onParsing(data);
      this.core.canvas?.onParsingData(data);
    }
    if (media.length > 0) this.parts.downloads.run();
  }

  private onLoadEnd(payload: KernelEvents["loadEnd"]): void {
    const { mse, stat } = this.context;
    if (!this.parts.gate.end(payload)) return;
    if (!this.core.mediaInfo) {
      const reason = "the source ends before its media";
      raiseError(this.core, ErrorTypes.MUX_ERROR, ErrorDetails.PARSING_ERROR, reason);
      return;
    }
    stat.isLive = false;
    mse?.endOfData();
    this.core.canvas?.endOfData();
  }

  private onMetadata(metadata: KernelEvents["metadata"]): void {
    const { mse, stat } = this.context;
    this.parts.frames.onMetadata(metadata);
    if (typeof metadata.duration !== "number" || !mse) return;
    // Long lists stay with those who need them.
    delete metadata.keyframes;
    // Files made of fragments often say 0, as they are written before their end is known.
    if (metadata.duration > 0 && !stat.multipart && this.core.transmuxer)
      mse.updateDuration(metadata.duration);
  }

  private onLevelUpdated(info: KernelEvents["levelUpdated"]): void {
    const { stat } = this.context;
    const isFixed = !stat.isLive && info?.live === false;
    if (!isFixed && stat.liveShiftType !== LiveShiftType.VESK) return;
    this.context.logger.i(TAG, "level update", info?.duration);
    if (info?.duration) this.updateDuration(info.duration);
  }

  private onAudioTrackUpdated({ duration }: KernelEvents["audioTrackUpdated"]): void {
    const { stat } = this.context;
    if (stat.isLive && stat.liveShiftType !== LiveShiftType.VESK) return;
    this.context.logger.i(TAG, "audio track update", duration);
    if (duration) this.updateDuration(duration);
  }

  /** Pictures and sound that comes apart may end minutes apart: the film goes on as long as one of them. */
  private updateDuration(sec: number): void {
    const { lctx, mse } = this.context;
    const tracks = [lctx.current, lctx.audio].filter((level) => level instanceof PlaylistLevel);
    mse?.updateDuration(Math.max(sec, ...tracks.map(({ totalduration }) => totalduration)));
  }
}
