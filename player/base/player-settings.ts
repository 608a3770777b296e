/** What the players need to know of their surroundings. Filled once, before the first player is made. */
export interface PlayerSettings {
  /**
   * Tells the time of the streaming service as the text "A,B": seconds since 1970, and microseconds
   * that the answer took. Without an address no live delay is measured.
   */
  clockSyncUrl?: string;
  /** The folder of decoder libraries and colour maps, with a slash at its end. */
  decoderUrl?: string;
  /**
   * Take the logs that players upload, each with a slash at its end. Nothing is sent to one that isn't
   * named.
   */
  logCollectors?: Partial<Record<"production" | "oversea" | "logger-oversea", string>>;
}

export const playerSettings: PlayerSettings = {};
