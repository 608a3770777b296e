import type { Logger } from "#logging";
import {
  ErrorDetails,
  ErrorTypes,
  failureMessage,
  KEvents,
  LiveShiftType,
  raiseError,
  TrackType,
  UserAgentInfo,
} from "#player/base";
import type { MediaSegment, ParsingInitSegmentPayload } from "#player/pipeline";
import type { KernelBus } from "../../bus/kernel-events.ts";
import type { TimeRange } from "../../context/buffered.ts";
import type { KernelConfig } from "../../context/config.ts";
import type { KernelStat } from "../../context/kernel-stat.ts";
import { MediaCapabilities } from "../../source/capabilities.ts";
import { findMediaSource } from "../../source/media-source-class.ts";
import type { KernelTimer } from "../../time/kernel-timer.ts";
import { type QueuedSegment, TrackBuffer } from "./track-buffer.ts";

const TAG = "mse";

/** Bytes that may wait while nothing is appended. */
const MAX_WAITING_BYTES = 200 * 1024 * 1024;

/**
 * Feeds one media element through a media source. Segments wait in a queue for each track and are
 * appended one after the other; whatever else happens to a buffer waits for its "updateend" too.
 */
export class MseManager {
  readonly stat = { mseBufferFull: 0, mseRemove: 0, mseUpdate: 0 };
  private readonly tracks: Record<TrackType, TrackBuffer>;
  private readonly expected = { [TrackType.AUDIO]: false, [TrackType.VIDEO]: false };
  private element: HTMLMediaElement | undefined;
  private source: MediaSource | undefined;
  private address = "";
  private readonly listening = new AbortController();
  /** Media has reached a buffer: browsers take no further one then. */
  private isFlowing = false;
  private hasEnded = false;
  private appendsEnabled = true;
  /** After too many failures nothing is appended any more. */
  private isStopped = false;
  private errorCount = 0;
  /** Seconds that are still to be told to the media source, and the last that were. */
  private pendingDuration: number | undefined = Number.POSITIVE_INFINITY;
  private appliedDuration: number | undefined;
  /** Seconds that must wait in the queues before the first append. */
  private startSec = 0;
  private startTimeout: number | undefined;

  constructor(
    private readonly config: KernelConfig,
    private readonly kernelStat: KernelStat,
    private readonly logger: Logger,
    private readonly evt: KernelBus,
    private readonly timer: KernelTimer,
  ) {
    this.tracks = {
      audio: new TrackBuffer(TrackType.AUDIO, logger),
      video: new TrackBuffer(TrackType.VIDEO, logger),
    };
  }

  get readyState(): ReadyState {
    return this.source?.readyState ?? "closed";
  }

  get trackBufInfo(): { [Type in TrackType]?: { st: number; ed: number }[] } {
    const entries = this.buffered.map(({ type, ranges }) => [
      type,
      ranges.map(({ start: st, end: ed }) => ({ st, ed })),
    ]);
    return Object.fromEntries(entries);
  }

  attach(element: HTMLMediaElement): void {
    this.logger.i(TAG, "attach");
    this.element = element;
    const MediaSource = findMediaSource();
    if (!MediaSource) {
      this.timer.nextTick(() =>
        this.fail(ErrorDetails.MEDIASOURCE_ERROR, "MediaSource is not support"),
      );
      return;
    }
    const source = new MediaSource();
    this.source = source;
    this.isFlowing = false;
    this.kernelStat.mms = "streaming" in source;
    const { signal } = this.listening;
    source.addEventListener("sourceopen", () => this.onOpen(), { signal, once: true });
    source.addEventListener("sourceended", () => this.logger.i(TAG, "MediaSource onSourceEnded"), {
      signal,
    });
    source.addEventListener("sourceclose", () => this.onClose(), { signal });
    this.address = URL.createObjectURL(source);
    this.logger.i(TAG, "attach mms:", this.kernelStat.mms);
    element.disableRemotePlayback = true;
    element.src = this.address;
    element.load();
  }

  trackInfo({ tracks }: ParsingInitSegmentPayload): void {
    const { audio, video } = tracks;
    const isShown = video !== undefined && video.active !== false;
    if (audio) this.tracks.audio.mime = mimeOf(audio);
    if (isShown && video.codec) this.tracks.video.mime = mimeOf(video);
    this.expected.audio ||= audio !== undefined;
    this.expected.video ||= isShown;
    this.logger.i(TAG, "track info. video: ", this.expected);
    this.checkSourceBuffers();
  }

  mediaSegment(segments: MediaSegment[]): void {
    for (const segment of segments) {
      const track = this.tracks[segment.type];
      // A track that came too late for a buffer: its media would wait for ever.
      if (this.isFlowing && !track.buffer) continue;
      track.push(segment);
      if (!track.buffer) continue;
      this.isFlowing = true;
      this.service(track);
    }
  }

  /** Others may still come that go on where these end. */
  skip(segments: MediaSegment[]): void {
    for (const segment of segments) this.tracks[segment.type].skip(segment);
  }

  updateDuration(sec: number): void {
    this.logger.i(TAG, "update duration: ", sec);
    this.pendingDuration = sec;
    this.applyDuration();
  }

  /** Holds back the first appends until so much is there, or so much time has passed. */
  setStartBufSec(sec: number): void {
    this.logger.i(TAG, "startPlayBufSec: ", sec);
    this.timer.removeTimeout(this.startTimeout);
    this.startSec = sec;
    this.startTimeout = this.timer.addTimeout(() => this.releaseStart(), sec * 1000);
  }

  refresh(): void {
    for (const track of this.buffered) this.service(track);
  }

  /** Without arguments everything that is buffered or queued goes. */
  clean(start?: number, end?: number, type?: TrackType): void {
    this.logger.i(TAG, "clean. st: ", start, end, type);
    this.hasEnded = false;
    for (const track of this.all) {
      track.hasAppended = false;
      if (type !== undefined && track.type !== type) continue;
      track.clean(start, end);
      this.removeDue(track);
    }
    this.appendsEnabled = true;
  }

  setAppendEnabled(enabled: boolean): void {
    const isNew = enabled && !this.appendsEnabled;
    this.appendsEnabled = enabled;
    if (isNew) this.refresh();
  }

  getAppendEnabled(): boolean {
    return this.appendsEnabled;
  }

  /** The source has been read to its end; the stream ends with the last append. */
  endOfData(): void {
    this.logger.i(TAG, "data end.");
    this.hasEnded = true;
    const end = this.element?.buffered.length ? this.bufferedEnd : 0;
    const isUnknown = this.pendingDuration === undefined && this.kernelStat.isLive !== true;
    if (UserAgentInfo.firefox && isUnknown && end > 0 && this.pendingNum() === 0) {
      this.logger.i(TAG, "data end. firefox no duration");
      this.pendingDuration = end;
      this.applyDuration();
    }
    this.endStream();
  }

  ended(): boolean {
    return this.hasEnded;
  }

  destroy(): void {
    this.logger.i(TAG, "destroy");
    this.listening.abort();
    this.timer.removeTimeout(this.startTimeout);
    const { source } = this;
    for (const track of this.buffered) {
      if (source && track.buffer && this.readyState !== "closed")
        source.removeSourceBuffer(track.buffer);
      track.buffer = undefined;
    }
    this.source = undefined;
    if (this.address) URL.revokeObjectURL(this.address);
  }

  bufferedByType(type: TrackType): TimeRange {
    const { ranges } = this.tracks[type];
    return { start: ranges[0]?.start ?? 0, end: ranges.at(-1)?.end ?? 0 };
  }

  bufferedEndByType(type: TrackType): number {
    return this.bufferedByType(type).end;
  }

  bufferSliceNumByType(type: TrackType): number {
    return this.tracks[type].ranges.length;
  }

  pendingSecByType(type: TrackType): number {
    return this.tracks[type].pendingSec;
  }

  pendingNum(): number {
    return this.tracks.audio.pendingNum + this.tracks.video.pendingNum;
  }

  /** Seconds that are queued and not appended yet. */
  getBufferQueueSec(type?: TrackType): number {
    const tracks = this.hasSourceBuffer() ? this.buffered : this.all;
    const asked = tracks.filter((track) => type === undefined || track.type === type);
    return Math.max(0, ...asked.map(({ pendingSec }) => pendingSec));
  }

  hasCleanUpTask(type?: TrackType): boolean {
    return this.all.some((track) => track.hasRemovals && (type ?? track.type) === track.type);
  }

  /** What is buffered there is about to be removed. */
  isLeaving(sec: number): boolean {
    return this.all.some((track) => track.isLeaving(sec));
  }

  hasSourceBuffer(): boolean {
    return this.buffered.length > 0;
  }

  hasTrackInfo(): boolean {
    return this.all.some(({ mime }) => mime !== "");
  }

  /** Nobody has said anything of the media yet. */
  get isUnused(): boolean {
    return !this.hasTrackInfo() && this.pendingDuration === Number.POSITIVE_INFINITY;
  }

  hasSourceBufferAppendStarted(): boolean {
    return this.hasSourceBuffer() && this.buffered.every(({ hasAppended }) => hasAppended);
  }

  private get all(): TrackBuffer[] {
    return [this.tracks.audio, this.tracks.video];
  }

  /** Those that have a source buffer. */
  private get buffered(): TrackBuffer[] {
    return this.all.filter(({ buffer }) => buffer !== undefined);
  }

  private get bufferedEnd(): number {
    return Math.max(...this.all.map(({ type }) => this.bufferedEndByType(type)));
  }

  private onOpen(): void {
    this.logger.i(TAG, "MediaSource onSourceOpen");
    this.checkSourceBuffers();
    this.refresh();
  }

  private onClose(): void {
    this.logger.i(TAG, "MediaSource onSourceClose");
    this.evt.emit(KEvents.MSE_SOURCE_CLOSE, undefined);
  }

  /** All of them are made at once, as soon as every track is described. */
  private checkSourceBuffers(): void {
    const described = this.all.filter(({ mime }) => mime !== "");
    const expected = this.all.filter(({ type }) => this.expected[type]);
    this.logger.v(TAG, "checkSourceBuffer", this.readyState, expected.length, described.length);
    if (this.readyState !== "open" || described.length < expected.length) return;
    for (const track of described) if (!track.buffer && !this.isFlowing) this.addBuffer(track);
  }

  private addBuffer(track: TrackBuffer): void {
    const { type, mime } = track;
    const { source, pendingDuration } = this;
    if (!source) return;
    this.logger.i(TAG, "add source buffer: ", type, mime);
    try {
      const buffer = source.addSourceBuffer(mime);
      track.use(buffer);
      const { signal } = this.listening;
      buffer.addEventListener("updateend", () => this.onUpdateEnd(track), { signal });
      buffer.addEventListener("error", () => this.onBufferError(track), { signal });
      if (pendingDuration !== undefined && pendingDuration !== source.duration)
        source.duration = pendingDuration;
    } catch (failure) {
      const reason = `type:${type} codec:${mime} msg:${failureMessage(failure)}`;
      this.fail(ErrorDetails.ADDSOURCEBUFFER_ERROR, reason);
    }
  }

  private onUpdateEnd(track: TrackBuffer): void {
    this.service(track);
    if (this.hasEnded) this.endStream();
    this.applyDuration();
    this.stat.mseUpdate++;
    this.evt.emit(KEvents.MSE_UPDATE, undefined);
  }

  private onBufferError({ type }: TrackBuffer): void {
    this.logger.e(TAG, type, " SourceBuffer Error: ");
    const infos = Object.fromEntries(this.buffered.map((track) => [track.type, track.info]));
    const reason = `${type} source buffer error. ${JSON.stringify(infos)}`;
    this.fail(ErrorDetails.SOURCEBUFFER_ERROR, reason);
  }

  /** Does the next thing that is due for a track. */
  private service(track: TrackBuffer): void {
    if (track.hasRemovals) this.removeDue(track);
    if (this.startSec > 0) {
      const isLow = this.buffered.some(({ pendingSec }) => pendingSec < this.startSec);
      if (!this.hasTrackInfo() || isLow) return;
      this.releaseStart();
    }
    this.appendNext(track);
  }

  private removeDue(track: TrackBuffer): void {
    if (track.removeNext(() => this.stat.mseRemove++)) this.refresh();
  }

  private releaseStart(): void {
    this.logger.i(TAG, "startPlayBufEnd");
    this.timer.removeTimeout(this.startTimeout);
    this.startSec = 0;
    this.refresh();
  }

  private appendNext(track: TrackBuffer): void {
    const { next } = track;
    if (!next || this.isStopped) return;
    if (!this.appendsEnabled) {
      if (this.all.reduce((sum, { pendingBytes }) => sum + pendingBytes, 0) <= MAX_WAITING_BYTES)
        return;
      this.isStopped = true;
      this.fail(ErrorDetails.APPENDBUFFER_ERROR, "bufferfull");
      return;
    }
    if (track.isUpdating || track.hasRemovals || !this.element || this.element.error) return;
    if (!this.takeCodec(track, next)) return;
    try {
      track.append(next);
    } catch (failure) {
      this.onAppendFailure(track, failure);
    }
  }

  /** The buffer goes on with another codec. Answers whether it can. */
  private takeCodec(track: TrackBuffer, { segment, mime }: QueuedSegment): boolean {
    const { type, info, buffer } = track;
    if (!mime || mime === info.codec) return true;
    this.logger.i(TAG, type, " codecType change: ", mime, segment.startDTS, segment.startPTS);
    if (!MediaCapabilities.isChangeTypeSupported()) return true;
    try {
      buffer?.changeType(mime);
      Object.assign(info, { codec: mime, subSn: 0 });
      return true;
    } catch (failure) {
      track.dropNext();
      const reason = `type:${type} codec:${mime} ${describeFailure(failure)}`;
      this.fail(ErrorDetails.CHANGETYPE_ERROR, reason);
      return false;
    }
  }

  /** The segment is still the next one, and comes again. */
  private onAppendFailure(track: TrackBuffer, failure: unknown): void {
    const { type } = track;
    this.logger.i(TAG, type, failure);
    if (failure instanceof DOMException && failure.name === "QuotaExceededError") {
      if (this.element?.seeking === false) track.evict(this.element.currentTime);
      if (track.hasRemovals) track.removeNext(() => this.stat.mseRemove++);
      this.logger.i(TAG, "mse bufferfull");
      this.stat.mseBufferFull++;
      this.evt.emit(KEvents.MSE_BUFFER_FULL, undefined);
      return;
    }
    this.errorCount++;
    if (this.errorCount <= this.config.appendErrorMaxRetry) return;
    this.isStopped = true;
    this.fail(ErrorDetails.APPENDBUFFER_ERROR, `type:${type} ${describeFailure(failure)}`);
  }

  private applyDuration(): void {
    const { element, source, pendingDuration } = this;
    if (pendingDuration === undefined || !source || !element || element.readyState === 0) return;
    if (this.readyState !== "open" || this.buffered.some(({ isUpdating }) => isUpdating)) return;
    this.appliedDuration ??= source.duration;
    const { isLive, liveShiftType } = this.kernelStat;
    if (isLive && liveShiftType === LiveShiftType.NONE) {
      this.appliedDuration = Number.POSITIVE_INFINITY;
      if (source.duration !== this.appliedDuration) source.duration = this.appliedDuration;
      return;
    }
    const isKnown = [this.appliedDuration, element.duration].includes(pendingDuration);
    if (isKnown && Number.isFinite(element.duration)) return;
    if (pendingDuration > 0 && this.bufferedEnd <= pendingDuration) {
      source.duration = pendingDuration;
      this.appliedDuration = pendingDuration;
    }
    this.pendingDuration = undefined;
  }

  private endStream(): void {
    const isBusy = this.buffered.some((track) => track.isUpdating || track.hasRemovals);
    if (this.readyState !== "open" || isBusy || this.pendingNum() > 0) return;
    this.logger.i(TAG, "end of stream");
    try {
      this.source?.endOfStream();
    } catch (failure) {
      this.fail(ErrorDetails.ENDOFSTREAM_ERROR, describeFailure(failure));
    }
  }

  private fail(details: ErrorDetails, reason: string): void {
    // An error that nobody hears is thrown.
    if (!this.listening.signal.aborted) raiseError(this.evt, ErrorTypes.MSE_ERROR, details, reason);
  }
}

/** Bare MPEG audio has no codec of its own. */
function mimeOf({ container, codec }: { container: string; codec: string }): string {
  return codec ? `${container}; codecs="${codec}"` : container;
}

function describeFailure(failure: unknown): string {
  const code = failure instanceof DOMException ? failure.code : "";
  return `code:${code} msg:${failureMessage(failure)}`;
}
