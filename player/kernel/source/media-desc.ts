import type { CodecType, Decoder, MediaBox, SrcType, StereoType } from "#player/base";
import type { Level, PlaylistLevel } from "./level.ts";

/**
 * What a caller may ask the kernel to play: an address or a manifest as text, local data, a list of
 * alternatives, or an object that is a manifest or has one source for each codec.
 */
export type KernelSource = string | Blob | SourceAlternative[] | object;

/** The same media in another container or encoding. */
interface SourceAlternative {
  src: KernelSource;
  /** MIME type, possibly with codecs. */
  type?: string;
}

/** What a manifest says about the whole source, for reports. */
export interface SourceMeta {
  /** ms since 1970. */
  programStartTime?: number;
  [field: string]: unknown;
}

/** The levels and tracks of a source, with the index of the default one of each kind. */
export interface MediaLevels {
  levels: Level[];
  def: number;
  audioTracks?: PlaylistLevel[];
  defAudio?: number;
  subtitleTracks?: PlaylistLevel[];
  defSubtitle?: number;
  box?: MediaBox;
  stereoType?: StereoType;
  isLive?: boolean;
  isLiveShift?: boolean;
  meta?: SourceMeta;
  withCredentials?: boolean;
  hasVideo?: boolean;
  hasAudio?: boolean;
}

/** How a codec would be decoded here. */
export interface CodecCompatibility {
  decoder: Decoder;
  smooth: boolean;
  /** Source buffers can change to it while playing. */
  mix: boolean;
}

/** One way to play a source. */
export interface MediaDesc {
  src: KernelSource;
  box: MediaBox;
  srcType: SrcType;
  codecType?: CodecType;
  /** Absent for a source of no known form. */
  mediaLevels?: MediaLevels;
  /** The media element plays the address itself; absent when no rule decides. */
  nativeFirst?: boolean;
  /** Absent when only playing tells. */
  isLive?: boolean;
  isLiveShift?: boolean;
  /** Made of fragments. */
  multipart?: boolean;
  meta?: SourceMeta;
  compatibility?: CodecCompatibility;
  /** The containers that the source comes in. */
  mixContainerInput?: MediaBox[];
  /** The codecs that the source offers, and what would decode each. */
  mixCodecInput?: CodecType[];
  mixCodecAvailable?: { [Codec in CodecType]?: Decoder };
}
