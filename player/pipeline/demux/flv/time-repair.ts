import { EngineConstants, TrackType } from "#player/base";
import type { AudioSample, VideoSample } from "../../records/samples.ts";
import type { TransmuxData } from "../../records/settings.ts";
import type { AudioTrack, VideoTrack } from "../../records/tracks.ts";
import { BaseDemuxer } from "../shared/base-demuxer.ts";

export const TAG = "flv-demuxer";
/** Milliseconds, for video whose rate is unknown. */
const ASSUMED_SAMPLE_DURATION = 40;

interface TimeException {
  type: TrackType;
  /** Milliseconds from the sample before. */
  diff: number;
}

/**
 * Keeps the output of live streams going when their time stamps jump, as they do when a publisher
 * connects again. What was gathered is put out, and from the next key picture on the samples are
 * placed right behind it.
 */
export abstract class TimeRepairDemuxer extends BaseDemuxer {
  /** Jumps since the last repair. While there are some, whole groups of pictures are waited for. */
  private exceptions: TimeException[] = [];
  private isRepairDue = false;

  override resetInitSegment(transmuxData: TransmuxData): void {
    super.resetInitSegment(transmuxData);
    this.exceptions = [];
    this.isRepairDue = false;
  }

  protected checkTime(type: TrackType, last: number, current: number): void {
    const diff = current - last;
    if (diff >= 0 && diff < EngineConstants.TIME_JUMP_MS) return;
    const { logger, exceptions, videoTrack, audioTrack } = this;
    logger.i(TAG, "time exception. ", type, last, current, diff / 1000);
    logger.i(TAG, "time exception. waiting next key frame.");
    this.gopHold = true;
    const isFirstWithVideo =
      exceptions.length === 0 && videoTrack.active && this.lastVideoDts !== undefined;
    if (isFirstWithVideo || (audioTrack.active && this.lastAudioDts !== undefined)) {
      if (exceptions.length > 0) {
        logger.i(TAG, "time exception. fix. ", type, diff);
        // Without the picture that comes there would be a black one.
        this.isRepairDue = type === TrackType.VIDEO && videoTrack.samples.length === 0;
        if (!this.isRepairDue) this.repair();
        return;
      }
      if (this.isLiveAudioOnlyStart) logger.i(TAG, "time exception. audio only");
      else {
        logger.i(TAG, "time exception. remux. ");
        this.remuxTracks(true);
      }
    }
    exceptions.push({ type, diff });
  }

  /** The picture whose time was checked is gathered. */
  protected onPictureGathered(): void {
    if (this.isRepairDue) this.repair();
  }

  /** A group of pictures ends here. */
  protected onKeyFrame(): void {
    if (!this.gopHold) return;
    this.logger.v(TAG, "key frame");
    if (this.exceptions.length === 0) this.remuxTracks(true);
    else if (this.canRepair) {
      this.logger.i(TAG, "time exception. fix on key frame.");
      this.repair();
    }
  }

  protected remuxAll(): void {
    if (this.exceptions.length > 0 && this.canRepair) {
      this.logger.i(TAG, "time exception. fix on remux all.");
      this.repair();
    } else this.remuxTracks(true);
  }

  /** Puts out everything that belongs to the tracks' present description. */
  protected endDescription(): void {
    this.logger.i(TAG, "discontinuity");
    this.remuxAll();
    this.renewInitSegment();
    this.restartSilence();
  }

  /** Time stamps that jump don't tell how much video there is. */
  protected override spanSec(track: AudioTrack | VideoTrack): number {
    const isJumping =
      track === this.videoTrack && this.exceptions.some(({ type }) => type === TrackType.VIDEO);
    if (!isJumping) return super.spanSec(track);
    const duration = track.sampleDuration || ASSUMED_SAMPLE_DURATION;
    return (track.samples.length * duration) / track.inputTimescale;
  }

  private get canRepair(): boolean {
    const { active, samples } = this.videoTrack;
    return (active === true && samples.length > 1) || this.isLiveAudioOnlyStart;
  }

  /** Sound alone has come so far, although video is expected. */
  private get isLiveAudioOnlyStart(): boolean {
    const { videoTrack, audioTrack } = this;
    return (
      this.config.isLive !== false &&
      this.firstRemux &&
      !this.pendingRemuxParams?.contiguous &&
      videoTrack.active === true &&
      videoTrack.samples.length === 0 &&
      audioTrack.samples.length > 0
    );
  }

  /** Places the gathered samples right behind what was put out. */
  private repair(): void {
    const { logger, remuxer, videoTrack, audioTrack } = this;
    if (this.exceptions.length > 1 || this.isLiveAudioOnlyStart) {
      this.spaceSamples(videoTrack);
      this.spaceSamples(audioTrack);
    }
    remuxer.flush();
    const { video = 0, audio = 0 } = remuxer.getLastDTS();
    const timeOffset = Math.max(video, audio);
    const contiguous = !this.firstRemux;
    this.pendingRemuxParams = { timeOffset, contiguous, accurateTimeOffset: true };
    logger.i(TAG, "fix offset", timeOffset);
    if (this.transmuxData) remuxer.resetInitSegment(this.transmuxData);
    remuxer.resetTimeStamp();
    this.restartSilence();
    this.lastAudioDts = audioTrack.samples.at(-1)?.dts ?? this.lastAudioDts;
    this.lastVideoDts = videoTrack.samples.at(-1)?.dts ?? this.lastVideoDts;
    this.remuxTracks(true);
    this.exceptions = [];
    this.isRepairDue = false;
    this.gopHold = this.config.gopRemux === true;
  }

  /** Gives the samples even distances, backwards from the last one. */
  private spaceSamples(track: {
    type: TrackType;
    samples: (AudioSample | VideoSample)[];
    sampleDuration: number;
  }): void {
    const { type, samples } = track;
    const sampleDuration = track.sampleDuration || 1;
    this.logger.i(TAG, "reset ", type, " track samples time. sampleDuration:", sampleDuration);
    for (let i = samples.length - 2; i >= 0; i--) {
      const sample = samples[i];
      const cts = sample.pts - sample.dts;
      sample.dts = samples[i + 1].dts - sampleDuration;
      sample.pts = sample.dts + cts;
    }
  }
}
