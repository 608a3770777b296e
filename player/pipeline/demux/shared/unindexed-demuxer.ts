import { type DemuxerType, KEvents } from "#player/base";
import type { AudioTrack, VideoTrack } from "../../records/tracks.ts";
import { BaseDemuxer } from "./base-demuxer.ts";
import { buildVideoFrameList } from "./keyframe-index.ts";

/**
 * For sources that have no index of their own: each batch lists its pictures, and loading can only
 * start where the source does.
 */
export abstract class UnindexedDemuxer extends BaseDemuxer {
  /** Pictures that went to the remuxer, which number the next ones. */
  protected listedPictures = 0;

  protected override callRemuxer(
    audio: AudioTrack,
    video: VideoTrack,
    flush: boolean,
    type: DemuxerType,
  ): void {
    const videoFramesInfo = buildVideoFrameList(video, this.listedPictures);
    this.listedPictures += videoFramesInfo.length;
    this.emitter.emit(KEvents.VIDEO_FRAME_INFO, { videoFramesInfo });
    if (this.firstRemux) {
      this.emitter.emit(KEvents.KEY_FRAME_INDEXS, { keyframes: [{ time: 0, position: 0 }] });
    }
    super.callRemuxer(audio, video, flush, type);
  }
}
