/** The tuning numbers of the player engine. */
export const EngineConstants = {
  /** Bytes of a ranged request; also the reference size of download-time estimates. */
  RANGE_SIZE_DEFAULT: 1024 * 1024,
  /** Bytes of a read from a local file or blob. */
  RANGE_SIZE_BLOB: 10 * 1024 * 1024,
  /** Assumed when a stream gives no frame rate, or an implausible one. */
  DEFAULT_FPS: 25,
  /** Timescale of new tracks: milliseconds. */
  DEFAULT_TIMESCALE: 1000,
  MS_PER_SECOND: 1000,
  /** Ticks a second of MPEG-TS time stamps. */
  MPEG_TIMESCALE: 90000,
  UINT32_RANGE: 2 ** 32,
  /** FLV tags count in milliseconds. */
  FLV_TIMESCALE: 1000,
  /** Seek targets below this count as the start of the media. */
  SEEK_TOLERANCE_SEC: 0.1,
  /** The highest plausible frame rate. */
  MAX_FPS: 240,
  /** A time stamp that goes back, or forward by this much, is a time jump. */
  TIME_JUMP_MS: 2000,
  HEARTBEAT_INTERVAL_MS: 1000,
  /** A heartbeat that comes later than this after the one before is late. */
  HEARTBEAT_TIMEOUT_MS: 1500,
  /** Ranged loading of live playlists goes on while fewer HTTP 416 answers have come. */
  MAX_HTTP416_RETRIES: 5,
  /** Collected video bytes after which a demuxer stops waiting for a whole group of pictures. */
  MAX_REMUX_BUFFER_BYTES: 32 * 1024 * 1024,
  KERNEL_LOGGER_NAME: "vesk-k",
  /** Local-storage key and page-address parameter of the log level. */
  LOG_LEVEL_KEY: "vesk-kernel-log",
  /** Largest difference between the asked and the delivered switch time of FLV renditions. */
  KEYFRAME_ALIGN_TOLERANCE_MS: 500,
  /** Period of the stall and gap check; a gap this close to the buffered end is jumped. */
  GAP_CHECK_INTERVAL_MS: 100,
  /** A seek that makes no progress for this long is started again. */
  SEEK_STUCK_MS: 3000,
  SEEK_STUCK_FIREFOX_MS: 6000,
  /** Playback that makes no progress for this long, although data is buffered, gets a kick. */
  PLAY_STUCK_MS: 2000,
} as const;
