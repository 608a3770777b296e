import { DemuxerType, ErrorDetails, ErrorTypes, KEvents, readAscii } from "#player/base";
import type { KeyframeEntry } from "../../records/payloads.ts";
import type { TransmuxData } from "../../records/settings.ts";
import type { AudioTrack, VideoTrack } from "../../records/tracks.ts";
import { BaseDemuxer, type RemuxParams } from "../shared/base-demuxer.ts";
import { KeyframeIndex } from "../shared/keyframe-index.ts";
import { Mp4AudioCodec } from "./audio-codec.ts";
import { Mp4BoxReader } from "./box-reader.ts";
import { BoxStream } from "./box-stream.ts";
import { type LoadedBox, type Mp4Box, readOptional } from "./boxes.ts";
import { type CodecContext, TAG } from "./codec-context.ts";
import { FragmentReader, type UnplacedSamples } from "./fragments.ts";
import { type LoadedMovie, loadMovie } from "./movie.ts";
import type { FileType } from "./movie-boxes.ts";
import type { Mp4SampleTable, SampleSpan } from "./sample-table.ts";
import { Mp4VideoCodec } from "./video-codec.ts";

/** Boxes that are read whole; all others are skipped as they arrive. */
const readableBoxes: ReadonlySet<string> = new Set(["ftyp", "moov", "moof", "sidx"]);

/** Seconds that a track waits for the other one when that has no more samples. */
const MAX_WAIT = 5;

/** Bytes of media data in front of the moov that are passed over as they arrive. */
const MAX_PASSED = 128 * 1024;

/**
 * Takes MP4 files apart while they arrive. The moov box of a plain file lists all samples, which
 * are then cut out of the bytes by their positions. A fragmented file has a moof box with such a
 * list in front of each piece of media data.
 *
 * Loading starts either at the beginning of the file or at a `KeyframeEntry`. A file whose moov
 * comes last takes three loads: up to the media data, from its end, and then from a key frame.
 */
export class Mp4Demuxer extends BaseDemuxer {
  static readonly probeSize = 8;

  static probe(bytes: Uint8Array): boolean {
    const name = bytes.length >= 8 ? readAscii(bytes, 4, 4) : "";
    return name === "ftyp" || name === "styp";
  }

  private readonly stream = new BoxStream(this.queue);
  private readonly context: CodecContext = {
    logger: this.logger,
    emitter: this.emitter,
    config: this.config,
    typeSupported: this.typeSupported,
    timeOffset: 0,
  };
  private readonly videoCodec = new Mp4VideoCodec(this.context, this.videoTrack, this.nalInspector);
  private readonly audioCodec = new Mp4AudioCodec(this.context, this.audioTrack);

  private fileType: FileType | undefined;
  private movie: LoadedMovie | undefined;
  /** false until the next reset, after damage or while the moov behind the media data is loaded. */
  private isAccepting = true;
  /** The moov lies behind media data, which are loaded again once it is known. */
  private isMovieLate = false;
  /** Boxes come next, and not the content of an mdat. */
  private isReadingBoxes = true;
  private isFragmented = false;
  /** A fragment has the samples of several tracks, one track after the other. */
  private hasSharedFragments = false;
  /** Positions around the content of the last mdat; the end is 0 when no boxes follow it. */
  private mediaDataStart = 0;
  private mediaDataEnd = 0;
  /** The same end for the samples that the movie lists itself. */
  private listedDataEnd = 0;
  private unplaced: UnplacedSamples[] = [];
  /** Of the last fragment that had any. */
  private lastPictures: SampleSpan | undefined;
  private lastSounds: SampleSpan | undefined;
  private seekEntry: KeyframeEntry | undefined;

  constructor(...settings: ConstructorParameters<typeof BaseDemuxer>) {
    super(...settings);
    this.logger.i(TAG, "constructor");
  }

  protected get demuxerType(): DemuxerType {
    return this.isFragmented ? DemuxerType.FMP4 : DemuxerType.MP4;
  }

  private get tables(): Mp4SampleTable[] {
    return [this.movie?.video, this.movie?.audio].filter((table) => table !== undefined);
  }

  override resetInitSegment(transmuxData: TransmuxData, initSegment?: Uint8Array | null): void {
    super.resetInitSegment(transmuxData);
    this.logger.i(TAG, "reset init");
    this.context.videoWanted = this.videoWanted;
    this.videoCodec.limitTrack();
    this.audioCodec.limitTrack();
    this.isAccepting = true;
    this.stream.reset();
    if (initSegment) this.queue.put(initSegment);
    this.seekEntry = undefined;
    for (const table of this.tables) {
      if (this.isFragmented) table.clear();
      table.cursor = 0;
    }
    // A plain file whose moov is known goes on with samples at once.
    this.isReadingBoxes = this.tables.every((table) => table.length === 0);
    this.isFragmented &&= this.isReadingBoxes;
    this.mediaDataEnd = this.isReadingBoxes ? 0 : this.listedDataEnd;
    this.unplaced = [];
    this.lastPictures = undefined;
    this.lastSounds = undefined;
  }

  protected take(
    data: Uint8Array,
    fragEnd: boolean,
    { timeOffset, contiguous }: RemuxParams,
  ): void {
    if (!this.isAccepting) return;
    const { transmuxData: extra, videoWanted } = this;
    Object.assign(this.context, { transmuxData: extra, videoWanted, timeOffset });
    this.queue.put(data);

    let isSeek = !contiguous;
    do {
      this.readBoxes();
      if (!this.isAccepting) return;
      if (!this.movie) break;
      if (isSeek && !this.isFragmented) this.seek(this.movie, timeOffset);
      isSeek = false;
      this.readSamples();
    } while (this.leaveMediaData());

    if (this.movie && (fragEnd || !this.hasSharedFragments)) {
      this.remuxTracks(fragEnd && !this.tables.some((table) => table.hasPending));
    }
    if (fragEnd) this.emitParsed();
  }

  protected override remuxTracks(flush: boolean): void {
    super.remuxTracks(flush, this.movie?.pssh);
  }

  /** The tables tell when there is nothing left to wait for. */
  protected override shouldRemux(audio: AudioTrack, video: VideoTrack, flush: boolean): boolean {
    if (super.shouldRemux(audio, video, flush)) return true;
    if (flush || !this.movie || this.movie.hasFragments) return false;
    const isSoundOver = !this.movie.audio?.hasPending && this.spanSec(video) > MAX_WAIT;
    const isPictureOver = !this.movie.video?.hasPending && this.spanSec(audio) > MAX_WAIT;
    return isSoundOver || isPictureOver;
  }

  private readBoxes(): void {
    while (this.isReadingBoxes) {
      const head = this.stream.openBox();
      if (!head) return;
      if (head.size < head.headSize) {
        this.stopAccepting();
        const start = this.stream.position - head.headSize;
        throw new Error(`damaged mp4: a box of ${head.size} bytes at ${start}`);
      }
      if (head.name === "mdat" && !this.isPassable(head)) {
        this.enterMediaData(head);
        return;
      }
      if (readableBoxes.has(head.name)) {
        const box = this.stream.takeBox();
        if (!box) return;
        this.readBox(box);
      } else if (!this.stream.skipBox()) return;
    }
  }

  /** Whether the way to the moov leads through it: to jump over a short stretch takes longer. */
  private isPassable({ size, headSize }: Mp4Box): boolean {
    return !this.movie && size - headSize <= (this.isMovieLate ? MAX_PASSED : 0);
  }

  private stopAccepting(): void {
    this.isAccepting = false;
    this.queue.clear();
  }

  private enterMediaData({ size, headSize }: Mp4Box): void {
    const { position } = this.stream;
    const end = position + size - headSize;
    this.mediaDataStart = position;
    this.stream.closeBox();
    if (!this.movie) {
      this.stopAccepting();
      this.isMovieLate = true;
      if (Number.isFinite(end)) this.emitter.emit(KEvents.MP4_NOT_FASTSTART, { pos: end });
      else this.emitParsingError("mdat without size in front of moov");
      return;
    }
    this.isReadingBoxes = false;
    if (!this.isFragmented && !this.movie.hasFragments) return;
    this.mediaDataEnd = end;
    if (!this.isFragmented) this.listedDataEnd = end;
    for (const { table, from, to } of this.unplaced) table.place(from, to, position);
    this.unplaced = [];
  }

  /** Goes on with boxes once the samples of an mdat are taken. Answers whether it does. */
  private leaveMediaData(): boolean {
    if (this.mediaDataEnd === 0 || this.nextTable()) return false;
    if (!this.stream.skipTo(this.mediaDataEnd)) return false;
    this.mediaDataEnd = 0;
    this.isReadingBoxes = true;
    return true;
  }

  private readBox(box: LoadedBox): void {
    switch (box.name) {
      case "ftyp":
        this.fileType = readOptional(this.logger, box, () => Mp4BoxReader.ftyp(box));
        break;
      case "moov":
        this.readMovie(box);
        break;
      case "moof":
        this.readFragment(box);
        break;
      case "sidx":
        this.readIndex(box);
    }
  }

  private readMovie(box: LoadedBox): void {
    const { logger, emitter, remuxer, videoTrack, audioTrack, videoCodec, audioCodec } = this;
    const { MUX_ERROR } = ErrorTypes;
    const { MULTIPLE_EDIT_LIST_UNSUPPORTED } = ErrorDetails;
    const reason = "multiple edit list entries not supported";
    // The movie before may have lacked a track that this one has.
    videoTrack.active = this.videoWanted;
    audioTrack.active = this.audioWanted;
    const { movie, metadata } = loadMovie(box, this.fileType, {
      logger,
      remuxer,
      videoTrack,
      audioTrack,
      videoCodec,
      audioCodec,
      onUnsupportedEdits: () => this.emitError(MUX_ERROR, MULTIPLE_EDIT_LIST_UNSUPPORTED, reason),
    });
    this.movie = movie;
    // Else it would depend on the place where playback begins.
    if (movie.origin !== undefined)
      this.remuxer.resetTimeStamp(movie.origin - this.context.timeOffset);
    // Where fragments follow, the media data in between must be known by its box.
    this.isReadingBoxes = movie.hasFragments || this.tables.every((table) => table.length === 0);
    logger.i(TAG, "Parsed onMetaData");
    const keyframes = metadata.keyframes?.map((entry) => ({ ...entry }));
    emitter.emit(KEvents.METADATA, keyframes ? { ...metadata, keyframes } : metadata);
  }

  private readFragment(box: LoadedBox): void {
    if (this.hasSharedFragments) this.remuxTracks(false);
    this.isFragmented = true;
    for (const table of this.tables) {
      if (!table.hasPending) table.clear();
    }
    const fragments = Mp4BoxReader.moof(box).traf;
    if (fragments.length > 1) this.hasSharedFragments = true;
    const { movie, videoTrack, audioTrack } = this;
    if (!movie) return;

    const reader = new FragmentReader(this.stream.position - box.size);
    for (const fragment of fragments) {
      const trackId = fragment.tfhd?.trackID ?? 0;
      const defaults = movie.tracks.get(trackId);
      if (!defaults) continue;
      if (trackId === videoTrack.id && movie.video) {
        const before = this.lastPictures ?? movie.video.spanFrom(0);
        this.lastPictures = reader.read(fragment, movie.video, videoTrack, defaults, before);
      } else if (trackId === audioTrack.id && movie.audio) {
        const before = this.lastSounds ?? movie.audio.spanFrom(0);
        this.lastSounds = reader.read(fragment, movie.audio, audioTrack, defaults, before);
      }
    }
    this.unplaced.push(...reader.unplaced);
  }

  private readIndex(box: LoadedBox): void {
    const index = readOptional(this.logger, box, () => Mp4BoxReader.sidx(box));
    const video = this.movie?.video;
    if (!index?.timescale || !video || index.referenceID !== this.videoTrack.id) return;
    const keyframes: KeyframeEntry[] = [];
    let time = index.earliestPresentationTime / index.timescale;
    let position = this.stream.position + index.firstOffset;
    for (const { SAP_type, duration, size } of index.references) {
      if (SAP_type >= 1 && SAP_type <= 4) keyframes.push({ time, position });
      time += duration;
      position += size;
    }
    video.keyframes = keyframes;
    if (keyframes.length === 0) return;
    const copies = keyframes.map((entry) => ({ ...entry }));
    this.emitter.emit(KEvents.KEY_FRAME_INDEXS, { keyframes: copies, append: true });
  }

  /** Chooses the samples to go on with, in a file whose tables are known. */
  private seek({ video, audio }: LoadedMovie, seconds: number): void {
    this.logger.i(TAG, "seek:", seconds);
    for (const table of this.tables) table.cursor = 0;
    this.seekEntry = undefined;
    if (seconds === 0) return;
    if (!video) {
      if (!audio) return;
      const { position = 0 } = KeyframeIndex.getPosByTime(audio.keyframes, seconds) ?? {};
      audio.cursor = audio.indexAtPosition(position);
      this.logger.i(TAG, "seek audio by time: ", seconds, 0, audio.cursor);
      return;
    }
    const entry = KeyframeIndex.getPosByTime(video.keyframes, seconds);
    if (!entry) return;
    this.seekEntry = entry;
    video.cursor = video.indexAtPosition(entry.position);
    if (!audio) return;
    audio.cursor = entry.audioIdx ?? audio.indexAtPosition(entry.position);
    this.logger.i(TAG, "seek audio by video pos: ", seconds, video.cursor, audio.cursor);
  }

  private readSamples(): void {
    const { stream } = this;
    if (this.unplaced.length > 0) {
      this.logger.i(TAG, "sample not ready");
      return;
    }
    for (let table = this.nextTable(); table; table = this.nextTable()) {
      const place = table.at(table.cursor);
      if (!place) return;
      // The first byte after a reset is that of a sample, and tells where the source goes on. Only
      // a host that knows no ranges sends the whole file again.
      if (stream.position === 0 && !this.isAtFileType) stream.position = place.start;
      if (!stream.skipTo(place.start)) return;
      const bytes = stream.take(place.size);
      if (!bytes) return;

      const isVideo = table === this.movie?.video;
      const { videoIdx = 0, audioIdx = 0 } = this.seekEntry ?? {};
      const first = isVideo ? videoIdx : Math.max(audioIdx, this.movie?.firstSound ?? 0);
      const isWanted = first <= table.cursor;
      table.cursor++;
      if (!isWanted) continue;
      if (!isVideo) {
        if (this.audioTrack.active) this.audioCodec.readSample(bytes, place);
      } else if (this.videoTrack.active) {
        // Raw units leave the thread together with their buffer.
        const own = this.videoTrack.outputRaw ? bytes.slice() : bytes;
        const sample = this.videoCodec.readSample(own, place);
        if (sample) this.pushVideoSample(sample);
      }
    }
  }

  private get isAtFileType(): boolean {
    const head = this.queue.peekView(Mp4Demuxer.probeSize);
    return head !== undefined && Mp4Demuxer.probe(head);
  }

  /** The table whose next sample comes first in the source. */
  private nextTable(): Mp4SampleTable | undefined {
    if (this.isReadingBoxes) return undefined;
    if (this.isFragmented) return this.nextInFragment();
    const { position } = this.stream;
    const next = earlier(this.tables.filter((table) => isAhead(table, position)));
    if (!next && position < this.mediaDataStart && this.tables.some((table) => table.hasPending)) {
      const reason = "can not find next sample";
      this.emitError(ErrorTypes.MUX_ERROR, ErrorDetails.REMUX_ERROR, reason);
    }
    return next;
  }

  private nextInFragment(): Mp4SampleTable | undefined {
    const { position } = this.stream;
    for (const table of this.tables) {
      while (table.hasPending && !isAhead(table, position)) table.cursor++;
    }
    return earlier(
      this.tables.filter(
        (table) => table.hasPending && table.endAt(table.cursor) <= this.mediaDataEnd,
      ),
    );
  }
}

function isAhead(table: Mp4SampleTable, position: number): boolean {
  return table.hasPending && table.startAt(table.cursor) >= position;
}

function earlier([first, second]: Mp4SampleTable[]): Mp4SampleTable | undefined {
  if (!first || !second) return first;
  const distance =
    first.startAt(first.cursor) - second.startAt(second.cursor) ||
    first.endAt(first.cursor) - second.endAt(second.cursor);
  return distance <= 0 ? first : second;
}
