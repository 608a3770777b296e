/** The initialisation segment: ftyp and moov, as ISO/IEC 14496-12 defines them. */

import { TrackType } from "#player/base";
import type { AudioTrack, VideoTrack } from "../records/tracks.ts";
import {
  ascii,
  type Box,
  box,
  fullBox,
  uint16,
  uint32,
  uint64,
  writeBoxes,
  zeros,
} from "./mp4-boxes.ts";

type Track = AudioTrack | VideoTrack;

const CREATION_TIME = uint64(2);
const MODIFICATION_TIME = uint64(3);
/** 1.0 in the fixed-point formats 16.16 and 2.30. */
const ONE = 1 << 16;
const ONE_2_30 = 1 << 30;
const RESOLUTION_72_DPI = 72 << 16;
const COMPRESSOR_NAME = "vesk-video";
/** Not a sync sample, degradation priority 1. */
const DEFAULT_SAMPLE_FLAGS = 0x00010001;

/** The sample entry of a video codec, and the box in it that holds the decoder configuration. */
const avcEntry = { entry: "avc1", configuration: "avcC" };
const videoEntries: Record<string, typeof avcEntry> = {
  hev1: { entry: "hev1", configuration: "hvcC" },
  av01: { entry: "av01", configuration: "av1C" },
};

function videoEntryOf(track: VideoTrack): typeof avcEntry {
  return videoEntries[track.codec.slice(0, 4)] ?? avcEntry;
}

/** `pssh` are the payloads of the pssh boxes of an encrypted source. */
export function writeInitSegment(
  tracks: readonly Track[],
  pssh: readonly Uint8Array[] = [],
): Uint8Array<ArrayBuffer> {
  if (tracks.length === 0) throw new Error("no tracks input.");
  const video = tracks.find((track) => track.type === TrackType.VIDEO);
  const brand = video ? videoEntryOf(video).entry : avcEntry.entry;
  return writeBoxes(
    box("ftyp", ascii("isom"), uint32(1), ascii(brand), ascii("avc1")),
    box(
      "moov",
      movieHeader(tracks[0]),
      ...tracks.map(trackBox),
      box("mvex", ...tracks.map(trackExtends)),
      ...pssh.map((payload) => box("pssh", payload)),
    ),
  );
}

function movieHeader({ timescale, duration }: Track): Box {
  return fullBox(
    "mvhd",
    1,
    0,
    CREATION_TIME,
    MODIFICATION_TIME,
    uint32(timescale),
    uint64(duration),
    uint32(ONE), // rate
    uint16(0x0100, 0), // volume 1.0
    zeros(8),
    rotationMatrix(0),
    zeros(24),
    uint32(0xffffffff), // next track id: unknown
  );
}

function trackBox(track: Track): Box {
  const isVideo = track.type === TrackType.VIDEO;
  const header = fullBox(
    "tkhd",
    1,
    7, // enabled, in movie, in preview
    CREATION_TIME,
    MODIFICATION_TIME,
    uint32(track.id, 0),
    uint64(track.duration),
    zeros(16), // reserved, layer, alternate group, volume
    rotationMatrix(isVideo ? track.rotation : 0),
    isVideo ? uint32(track.codedWidth << 16, track.codedHeight << 16) : zeros(8),
  );
  const mediaHeader = fullBox(
    "mdhd",
    1,
    0,
    CREATION_TIME,
    MODIFICATION_TIME,
    uint32(track.timescale),
    uint64(track.duration),
    uint16(0x55c4, 0), // language "und"
  );
  const handler = fullBox(
    "hdlr",
    0,
    0,
    zeros(4),
    ascii(isVideo ? "vide" : "soun"),
    zeros(12),
    ascii(isVideo ? "VideoHandler\0" : "SoundHandler\0"),
  );
  const information = box(
    "minf",
    isVideo ? fullBox("vmhd", 0, 1, zeros(8)) : fullBox("smhd", 0, 0, zeros(4)),
    box("dinf", fullBox("dref", 0, 0, uint32(1), fullBox("url ", 0, 1))),
    sampleTable(track),
  );
  return box("trak", header, box("mdia", mediaHeader, handler, information));
}

function rotationMatrix(rotation: number): Uint8Array {
  const turns: Record<number, number[]> = {
    90: [0, ONE, -ONE, 0],
    180: [-ONE, 0, 0, -ONE],
    270: [0, -ONE, ONE, 0],
  };
  const [a, b, c, d] = turns[rotation] ?? [ONE, 0, 0, ONE];
  return uint32(a, b, 0, c, d, 0, 0, 0, ONE_2_30);
}

/** The samples themselves are described by the movie fragments. */
function sampleTable(track: Track): Box {
  return box(
    "stbl",
    track.stsd ? box("stsd", track.stsd) : fullBox("stsd", 0, 0, uint32(1), sampleEntry(track)),
    fullBox("stts", 0, 0, uint32(0)),
    fullBox("stsc", 0, 0, uint32(0)),
    fullBox("stsz", 0, 0, uint32(0, 0)),
    fullBox("stco", 0, 0, uint32(0)),
  );
}

function trackExtends({ id }: Track): Box {
  return fullBox("trex", 0, 0, uint32(id, 1, 0, 0, DEFAULT_SAMPLE_FLAGS));
}

function sampleEntry(track: Track): Box {
  return track.type === TrackType.VIDEO ? videoSampleEntry(track) : audioSampleEntry(track);
}

function videoSampleEntry(track: VideoTrack): Box {
  if (!track.decConf) throw new Error("video track without decoder configuration");
  const { entry, configuration } = videoEntryOf(track);
  const { width, height } = track.sar;
  const aspectRatio = width === height ? [] : [box("pasp", uint32(width, height))];
  return box(
    entry,
    uint16(0, 0, 0, 1), // reserved, data reference index
    zeros(16),
    uint16(track.codedWidth, track.codedHeight),
    uint32(RESOLUTION_72_DPI, RESOLUTION_72_DPI, 0),
    uint16(1), // frames in a sample
    Uint8Array.of(COMPRESSOR_NAME.length),
    ascii(COMPRESSOR_NAME.padEnd(31, "\0")),
    uint16(0x0018, 0xffff), // depth, pre-defined
    box(configuration, track.decConf),
    ...aspectRatio,
  );
}

function audioSampleEntry(track: AudioTrack): Box {
  const common = [
    uint16(0, 0, 0, 1), // reserved, data reference index
    zeros(8),
    uint16(track.channelCount & 0xff, 16), // sample size
    zeros(4),
    uint16(track.samplerate, 0),
  ];
  if (track.codec === "mp3") return box(".mp3", ...common);
  if (track.codec === "opus") return box("Opus", ...common, opusConfiguration(track));
  return box("mp4a", ...common, aacConfiguration(track));
}

function opusConfiguration({ channelCount, samplerate }: AudioTrack): Box {
  // Version and channels; pre-skip; input rate; gain and mapping family.
  return box("dOps", Uint8Array.of(0, channelCount), uint16(0), uint32(samplerate), zeros(3));
}

/** The descriptors of ISO/IEC 14496-1, 7.2.6: each a tag, a length and its content. */
function aacConfiguration({ config }: AudioTrack): Box {
  const length = config.length;
  const elementaryStream = [3, 23 + length, 0, 1, 0];
  // MPEG-4 audio, an audio stream; buffer size and bit rates are not given.
  const decoderConfiguration = [4, 15 + length, 0x40, 0x15, ...new Array<number>(11).fill(0)];
  const specificInformation = [5, length, ...config];
  const syncLayer = [6, 1, 2];
  return fullBox(
    "esds",
    0,
    0,
    Uint8Array.from([
      ...elementaryStream,
      ...decoderConfiguration,
      ...specificInformation,
      ...syncLayer,
    ]),
  );
}
