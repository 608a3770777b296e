import type { Logger } from "#logging";
import { TrackType } from "#player/base";
import type { SampleRemuxer } from "../../contracts.ts";
import type { KeyframeEntry, MetadataPayload } from "../../records/payloads.ts";
import type { AudioTrack, VideoTrack } from "../../records/tracks.ts";
import type { Mp4AudioCodec } from "./audio-codec.ts";
import { Mp4BoxReader } from "./box-reader.ts";
import type { LoadedBox } from "./boxes.ts";
import { buildSampleTable } from "./build-sample-table.ts";
import { TAG } from "./codec-context.ts";
import { type EditOffset, readEditOffset } from "./edit-list.ts";
import type {
  Edit,
  FileType,
  Movie,
  TimeHeader,
  TrackBox,
  TrackExtends,
  TrackHeader,
} from "./movie-boxes.ts";
import type { Mp4SampleTable } from "./sample-table.ts";
import type { SampleTableBox } from "./sample-table-boxes.ts";
import type { Mp4VideoCodec } from "./video-codec.ts";

/** Seconds between the places where a file without pictures can be entered. */
const AUDIO_ENTRY_DISTANCE = 10;

/** Seconds for which the last picture may stand still. */
const MAX_SOUND_TAIL = 1;

/** Seconds of film that may lie in the file between a picture and the sound that plays with it. */
const MAX_APART = 10;
/** Bytes that may lie there in any film: they are soon loaded. */
const NEAR_BYTES = 1024 * 1024;
/** Sound pauses where the next one comes later than that, in seconds. */
const SOUND_PAUSE = 1;

/** How many others a picture may pass on average on its way to its turn. */
const MAX_STEPS = 16;

/** What fragments need to know of a track. */
export interface FragmentDefaults {
  timescale: number;
  /** What the track's decode times are less than written, in its timescale. */
  offset: number;
  extension?: TrackExtends;
}

/** A moov box, reduced to what is needed after it. */
export interface LoadedMovie {
  video?: Mp4SampleTable;
  audio?: Mp4SampleTable;
  /** Those before it only start up the decoder: an edit list cuts them off. */
  firstSound: number;
  /** Where the output timeline begins, in seconds; unknown while only fragments have samples. */
  origin?: number;
  /** By track id. */
  tracks: Map<number, FragmentDefaults>;
  /** More samples may follow in fragments. */
  hasFragments: boolean;
  /** Payloads of the protection systems' boxes. */
  pssh: Uint8Array[];
}

/** What the movie is read into. */
interface MovieTargets {
  logger: Logger;
  remuxer: Pick<SampleRemuxer, "computeInitPTSDTS">;
  videoTrack: VideoTrack;
  audioTrack: AudioTrack;
  videoCodec: Mp4VideoCodec;
  audioCodec: Mp4AudioCodec;
  /** A track has an edit list that can't be followed. */
  onUnsupportedEdits(): void;
}

/** The boxes that a track can't do without. */
interface WholeTrack {
  type: TrackType;
  tkhd: TrackHeader;
  mdhd: TimeHeader;
  stbl: SampleTableBox;
  edits: Edit[];
}

/** Sample entries whose samples need a key: ISO/IEC 14496-12, 8.12. */
const encryptedEntries: ReadonlySet<string> = new Set(["encv", "enca"]);

/** By handler type. */
const kinds: ReadonlyMap<string | undefined, TrackType> = new Map([
  ["vide", TrackType.VIDEO],
  ["soun", TrackType.AUDIO],
]);

/** Reads a moov box: fills the two tracks, and finds their samples. */
export function loadMovie(
  box: LoadedBox,
  fileType: FileType | undefined,
  targets: MovieTargets,
): { movie: LoadedMovie; metadata: MetadataPayload } {
  const { logger, videoTrack, audioTrack, videoCodec, audioCodec } = targets;
  logger.i(TAG, `parse moov size: ${box.size}`);
  const boxes = Mp4BoxReader.moov(box, logger);
  const duration = movieDuration(boxes);
  const movie: LoadedMovie = {
    firstSound: 0,
    tracks: new Map(),
    hasFragments: boxes.mvex.length > 0,
    pssh: boxes.pssh.map(({ data }) => data.slice()),
  };
  const metadata: MetadataPayload = { mp4MoovSize: box.size };
  for (const { meta } of boxes.udta ?? []) Object.assign(metadata, meta);
  Object.assign(metadata, fileType);

  const tracks = chooseTracks(boxes, targets);
  for (const track of tracks) loadTrack(movie, boxes, track, duration, targets);
  const { video, audio } = movie;
  videoCodec.movieDuration = duration;
  videoCodec.readDescription(video);
  audioCodec.readDescription(audio);

  if (audio?.length) {
    const start = video?.length ? video.ptsAt(0) / videoTrack.inputTimescale : 0;
    movie.firstSound = audio.firstFrom(Math.min(0, start), audioTrack.inputTimescale);
  }
  if (video?.length || audio?.at(movie.firstSound)) movie.origin = findOrigin(movie, targets);
  if (video) {
    metadata.keyframes = indexKeyframes(video, audio, targets);
    const times = video.listPts(videoTrack.inputTimescale, movie.origin ?? 0);
    metadata.videoFramesInfo = sortNearlySorted(times);
  } else if (audio && audio.length > 0) {
    audio.keyframes = indexAudio(audio, audioTrack.inputTimescale);
    metadata.keyframes = audio.keyframes;
  }
  // Output begins with the first picture or sound, however late the file has it.
  const lateness = Math.max(0, movie.origin ?? 0);
  for (const entry of metadata.keyframes ?? []) entry.time = Math.max(0, entry.time - lateness);
  if (!movie.hasFragments) metadata.mediaEnd = Math.max(video?.byteEnd ?? 0, audio?.byteEnd ?? 0);
  if (movie.hasFragments && !video?.length && !audio?.length) {
    videoTrack.fmp4 = true;
    metadata.fmp4 = true;
  }
  metadata.leftOut = findLeftOut(movie, boxes, targets);
  const end = Math.max(video?.duration ?? 0, audio?.duration ?? 0, duration);
  metadata.duration = Math.max(0, end - lateness);
  if (videoCodec.lacksParamSets) metadata.mp4MoovNoPs = true;
  return { movie, metadata };
}

/** What a media element may play of the film, but not the pipeline. */
function findLeftOut(
  { video, audio }: LoadedMovie,
  { trak }: Movie,
  targets: MovieTargets,
): string | undefined {
  const { videoTrack, audioTrack, videoCodec, audioCodec } = targets;
  // An element can't play these pictures, whatever it does with the sound.
  if (video && videoTrack.outputRaw) return undefined;
  // It may have been the one that is missing.
  if ((!video || !audio) && trak.some(isDamaged)) return "damaged track";
  if (video && !videoCodec.isSupported) return "video codec unsupported";
  if (audio && !audioCodec.isSupported) return "audio codec unsupported";
  const first = video?.at(0);
  if (!video || !first) return undefined;
  // Source buffers drop pictures from before 0, and with them all that need them.
  if (first.dts + first.cts + first.duration <= 0) return "edit list begins between key pictures";
  if (isScattered(video, audio, targets)) return "what plays together lies apart";
  // They also need a picture for every moment.
  const pictureEnd = (video.spanFrom(0)?.end ?? 0) / videoTrack.inputTimescale;
  const soundEnd = (audio?.spanFrom(0)?.end ?? 0) / audioTrack.inputTimescale;
  return soundEnd - pictureEnd > MAX_SOUND_TAIL ? "sound goes on without pictures" : undefined;
}

/** Whether a player that reads the file in one go would wait long for pictures, or for their sound. */
function isScattered(
  video: Mp4SampleTable,
  audio: Mp4SampleTable | undefined,
  { videoTrack, audioTrack }: MovieTargets,
): boolean {
  const size = video.size + (audio?.size ?? 0);
  const maxApart = Math.max(NEAR_BYTES, (MAX_APART * size) / video.duration);
  let last = 0;
  let sound = 0;
  return video.keyframes.some(({ videoIdx = 0 }) => {
    const start = video.startAt(videoIdx);
    const isBehind = start < last;
    last = start;
    if (isBehind || !audio) return isBehind;
    const time = video.dtsAt(videoIdx) / videoTrack.inputTimescale;
    sound = audio.firstFrom(time, audioTrack.inputTimescale, sound);
    const hasSound =
      sound < audio.length && audio.dtsAt(sound) / audioTrack.inputTimescale < time + SOUND_PAUSE;
    return hasSound && Math.abs(audio.startAt(sound) - start) > maxApart;
  });
}

/** Whether it lacks what any track has, also those of texts. */
function isDamaged({ tkhd, mdia }: TrackBox): boolean {
  const isOfAKind = /^[ -~]{4}$/.test(mdia?.hdlr?.type ?? "");
  return !isOfAKind || !tkhd || !mdia?.mdhd?.timescale || !mdia.minf?.stbl;
}

/** Seconds. */
function movieDuration({ mvhd, mvex }: Movie): number {
  if (!mvhd) return Number.POSITIVE_INFINITY;
  const fragmentDuration = mvex.find(({ mehd }) => mehd)?.mehd?.fragmentDuration ?? 0;
  return (mvhd.duration || fragmentDuration) / mvhd.timescale || 0;
}

/** One track of each kind: others are further languages and views, previews, or empty. */
function chooseTracks({ trak }: Movie, targets: MovieTargets): WholeTrack[] {
  const tracks = trak.flatMap(({ tkhd, edts, mdia }): WholeTrack[] => {
    const stbl = mdia?.minf?.stbl;
    const type = kinds.get(mdia?.hdlr?.type);
    if (!type || !tkhd || !mdia?.mdhd?.timescale || !stbl) return [];
    return [{ type, tkhd, mdhd: mdia.mdhd, stbl, edits: edts?.elst?.entries ?? [] }];
  });
  return [TrackType.VIDEO, TrackType.AUDIO].flatMap((type) => {
    const ofKind = tracks.filter((track) => track.type === type);
    const filled = ofKind.filter(({ stbl }) => stbl.stsz?.sampleCount);
    // The samples of fragments are not listed here.
    const candidates = filled.length > 0 ? filled : ofKind;
    const known = candidates.filter((track) => isKnown(track, targets));
    // Those that are switched off are for others: the images of chapters, or texts.
    const unknown = candidates.filter(({ tkhd }) => tkhd.isEnabled);
    return (known.length > 0 ? known : unknown).slice(0, 1);
  });
}

/** Whether the track's codec is one that is read. */
function isKnown({ type, stbl }: WholeTrack, { videoCodec, audioCodec }: MovieTargets): boolean {
  const codec = type === TrackType.VIDEO ? videoCodec : audioCodec;
  return stbl.stsd?.sampleEntrys.some((entry) => codec.isKnownEntry(entry)) === true;
}

function loadTrack(
  movie: LoadedMovie,
  { mvhd, mvex }: Movie,
  wholeTrack: WholeTrack,
  duration: number,
  targets: MovieTargets,
): void {
  const { type, tkhd, mdhd, stbl, edits } = wholeTrack;
  const { logger, videoTrack, audioTrack } = targets;
  const isVideo = type === TrackType.VIDEO;
  const track = isVideo ? videoTrack : audioTrack;
  logger.i(TAG, `parse stbl type: ${type}`);
  const { timescale } = mdhd;
  let editOffset: EditOffset | undefined;
  if (edits.length > 0 && mvhd) {
    editOffset = readEditOffset(edits, mvhd, mdhd);
    if (!editOffset && stbl.stsz?.sampleCount) {
      targets.onUnsupportedEdits();
      return;
    }
    logger.i(TAG, `elst track: ${type}`, editOffset);
  }

  track.active ??= true;
  track.id = tkhd.trackId;
  track.inputTimescale = timescale;
  track.duration = mdhd.duration;
  const isEncrypted = stbl.stsd?.sampleEntrys.some(({ name }) => encryptedEntries.has(name));
  if (isEncrypted || movie.pssh.length > 0) track.stsd = stbl.stsd?.boxData.slice();

  if (stbl.senc) track.useSubSampleEnc = stbl.senc.useSubSampleEnc;

  // PCM has a sample for each moment of sound, so the tables of unknown codecs are not read.
  const boxes = isVideo || isKnown(wholeTrack, targets) ? stbl : { stsd: stbl.stsd };
  const table = buildSampleTable(boxes, mdhd, editOffset, isVideo);
  const seconds = timescale > 0 ? mdhd.duration / timescale : 0;
  track.bitrate ||= seconds > 0 ? (8 * table.size) / 1000 / seconds : undefined;
  const { mediaStart = 0, delay = 0 } = editOffset ?? {};
  movie.tracks.set(tkhd.trackId, {
    timescale,
    offset: table.length > 0 ? -table.dtsAt(0) : mediaStart - delay,
    extension: mvex.map(({ trex }) => trex.get(tkhd.trackId)).find((found) => found),
  });
  if (!isVideo) {
    movie.audio = table;
    return;
  }
  movie.video = table;
  videoTrack.rotation = readRotation(tkhd.matrix);
  if (tkhd.width) videoTrack.codedWidth = tkhd.width;
  if (tkhd.height) videoTrack.codedHeight = tkhd.height;
  if (seconds > 0) table.fps = table.length / seconds;
  if (table.length > 0 && Number.isFinite(duration)) {
    videoTrack.sampleDuration = (duration * timescale) / table.length;
  }
}

/** Degrees, clockwise, from 0 to below 360. */
function readRotation([a, b, , c, d]: number[]): number {
  const degrees = (Math.atan2(b / Math.hypot(b, d), a / Math.hypot(a, c)) * 180) / Math.PI;
  return (degrees + 360) % 360;
}

/**
 * The key pictures with the sound that goes with them: loading starts with whichever lies first in
 * the file.
 */
function indexKeyframes(
  video: Mp4SampleTable,
  audio: Mp4SampleTable | undefined,
  { audioTrack }: MovieTargets,
): KeyframeEntry[] {
  if (!audio || audio.length === 0) return video.keyframes;
  let match = 0;
  let distance = 0;
  for (const entry of video.keyframes) {
    if (entry === video.keyframes[0]) {
      entry.position = Math.min(entry.position, audio.startAt(0));
      continue;
    }
    // Key pictures are mostly equally far apart.
    const last = match;
    match = audio.firstFrom(entry.time, audioTrack.inputTimescale, last + distance);
    distance = match - last;
    if (match === audio.length) continue;
    entry.audioIdx = Math.min(match, audio.indexAtPosition(entry.position, match));
    entry.position = Math.min(entry.position, audio.startAt(entry.audioIdx));
  }
  return video.keyframes;
}

function indexAudio(audio: Mp4SampleTable, timescale: number): KeyframeEntry[] {
  const entries = [{ time: 0, position: audio.startAt(0) }];
  let last = 0;
  for (let index = 0; index < audio.length; index++) {
    const time = audio.dtsAt(index) / timescale;
    if (time - last <= AUDIO_ENTRY_DISTANCE) continue;
    entries.push({ time, position: audio.startAt(index) });
    last = time;
  }
  return entries;
}

function findOrigin(
  { video, audio, firstSound }: LoadedMovie,
  { remuxer, videoTrack, audioTrack }: MovieTargets,
): number {
  const picture = video?.at(0);
  const sound = audio?.at(firstSound);
  const { initPTS } = remuxer.computeInitPTSDTS(
    0,
    sound && { pts: sound.dts + sound.cts },
    picture && { dts: picture.dts, pts: picture.dts + picture.cts },
    audioTrack.inputTimescale,
    videoTrack.inputTimescale,
  );
  return initPTS;
}

/** Pictures are decoded close to their turn, so each has only a few others to pass. */
function sortNearlySorted(times: Float64Array): Float64Array {
  let steps = 0;
  for (let i = 1; i < times.length; i++) {
    if (steps > MAX_STEPS * times.length) return times.sort();
    const time = times[i];
    let at = i;
    for (; at > 0 && times[at - 1] > time; at--) times[at] = times[at - 1];
    times[at] = time;
    steps += i - at;
  }
  return times;
}
