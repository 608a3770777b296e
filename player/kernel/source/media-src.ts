import type { MediaLevels } from "./media-desc.ts";

/** Drops what can't be played here, and settles which levels and tracks are the default ones. */
export declare function filteringLevels(levels: MediaLevels, mixCodec?: boolean): MediaLevels;
