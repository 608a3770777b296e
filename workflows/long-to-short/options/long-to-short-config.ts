import { type LongToShortRequest, type LongToShortResources, LongToShortType } from "#app/contract";
import type { ClipInterval } from "../material/clip-interval.ts";
import { type ClipLength, suggestClipLength } from "./clip-lengths.ts";

/** The film that the clips are made of. */
export interface LongVideoDescriptor {
  /** Of a sample, the id of the sample. */
  file_id: string;
  /** The stored file. */
  file_bs_key: string;
  title: string;
  /** In milliseconds. */
  duration: number;
  isSample?: boolean;
}

export type Scene = LongToShortResources["scenes"][number];
export type StorylineStyle = LongToShortResources["story_line_styles"][number];
export type RawClipOption = LongToShortResources["raw_clip_options"][number];

/** Everything that the user chooses in the wizard. Options of all modes are kept. */
export interface LongToShortConfig {
  /** Absent until it is complete. */
  videoData?: LongVideoDescriptor;
  interval?: ClipInterval;
  scene?: Scene;
  /** As the user chose it. A sample brings its own, and this one comes back when the sample goes. */
  userScene?: Scene;
  mode: LongToShortType;

  style?: StorylineStyle;
  keepRemove: string;
  storyAspectRatio: string;
  storyPrice: boolean;

  /** In the order chosen. */
  videoClips: readonly RawClipOption[];
  /** What the user wants in own words, and whether it counts. */
  customClip: string;
  usesCustomClip: boolean;
  clipAspectRatio: string;
  clipLength?: ClipLength;
  clipPrice: boolean;
}

export function startConfig({
  scenes,
  story_line_styles: styles,
  raw_clip_options: options,
}: LongToShortResources): LongToShortConfig {
  return {
    scene: scenes[0],
    userScene: scenes[0],
    mode: LongToShortType.STORYLINE_REFINEMENT,
    style: styles[0],
    keepRemove: "",
    storyAspectRatio: "original",
    storyPrice: false,
    videoClips: options.slice(0, 1),
    customClip: "",
    usesCustomClip: false,
    clipAspectRatio: "original",
    clipPrice: false,
  };
}

/** The whole film is to be used until the user says otherwise. */
export function withVideo(
  config: LongToShortConfig,
  videoData: LongVideoDescriptor | undefined,
  scene = config.userScene,
): LongToShortConfig {
  const duration = videoData?.duration ?? 0;
  return withInterval({ ...config, videoData, scene }, duration > 0 ? [0, duration] : undefined);
}

/** Clips of a shorter interval are shorter too, so the choice of their length starts anew. */
export const withInterval = (
  config: LongToShortConfig,
  interval: ClipInterval | undefined,
): LongToShortConfig => ({ ...config, interval, clipLength: suggestClipLength(interval) });

/** The scene in which things are sold: only there the user decides about prices. */
export const hasPrices = (scene: Scene | undefined): boolean => scene?.id === "1";

/** In milliseconds. The modes that clip take no longer interval. */
const LONGEST_CLIPPING = 60 * 60_000;

export const isTooLong = ({ mode, interval: [begin, end] = [0, 0] }: LongToShortConfig): boolean =>
  mode !== LongToShortType.NO_CLIPPING && end - begin > LONGEST_CLIPPING;

/** What the service is asked for. */
export function longToShortRequest(
  config: LongToShortConfig,
  { file_id, file_bs_key, title, isSample }: LongVideoDescriptor,
): LongToShortRequest {
  const { mode, interval, scene, style, clipLength } = config;
  const customClip = config.usesCustomClip && config.customClip;
  const film = {
    title,
    file_bs_key,
    ...(isSample ? { example_id: file_id } : { file_id }),
    ...(interval && { clip_begin: interval[0] / 1000, clip_end: interval[1] / 1000 }),
    ...(scene && { scene_id: scene.id }),
  };
  const price = (isKept: boolean) => hasPrices(scene) && { keep_price_info: isKept };
  switch (mode) {
    case LongToShortType.NO_CLIPPING:
      return { type: mode, ...film };
    case LongToShortType.STORYLINE_REFINEMENT:
      return {
        type: mode,
        ...film,
        ...(style && { story_line_id: style.id }),
        ...(config.keepRemove && { story_line_custom: config.keepRemove }),
        ...price(config.storyPrice),
        aspect_ratio: config.storyAspectRatio,
      };
    case LongToShortType.RAW_CLIPS_EXTRACTION:
      return {
        type: mode,
        ...film,
        ...(customClip && { raw_clip_option_custom: customClip }),
        ...price(config.clipPrice),
        ...(clipLength && { clip_length_min: clipLength.min, clip_length_max: clipLength.max }),
        raw_clip_option_ids: config.videoClips.map(({ id }) => id),
        aspect_ratio: config.clipAspectRatio,
      };
  }
}
