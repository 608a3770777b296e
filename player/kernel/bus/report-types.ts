/** What "report" events tell about. */
export const ReportTypes = {
  METADATA: "metadata",
  MEDIA_INFO: "mediaInfo",
  HEARTBEAT: "heartbeat",
  DOWNLOAD: "download",
  REALTIME_BEACON: "realtimeBeacon",
  DISCONTINUITY: "discontinuity",
  KEY_FRAME: "keyFrame",
  PRIV_NAL: "privNal",
  SEI: "sei",
  AAC_PRIV: "aacPriv",
  ABR_INFO: "abrInfo",
} as const;

export type ReportTypes = (typeof ReportTypes)[keyof typeof ReportTypes];
