/*
 * Builds the JSON text that the panel's copy button puts on the clipboard, from the current
 * playback info and the player's summary.
 */
import { maskAddresses } from "#telemetry";
import type { WebPlayer } from "../../web-player.ts";
import type { PlaybackInfo } from "./playback-info.ts";

/** All that the panel knows, for whoever looks into a fault. Addresses in it open no file. */
export function describePlayback(info: PlaybackInfo, player: WebPlayer, deviceId: string): string {
  // Of each series only the newest sample counts. An empty series gives undefined and is left out
  // below, while a 0 stays.
  const optional = {
    sessionId: info.sessionId,
    streamHost: info.streamHost,
    colorSpace: info.colorSpace,
    res: info.resolution,
    codec: info.codecs,
    gpu: info.gpu,
    vBuffer: info.videoBuffered.at(-1),
    aBuffer: info.audioBuffered.at(-1),
    buffer: info.buffered.at(-1),
    speed: info.speed.at(-1),
    mediainfo: info.mediaInfo,
  };
  const record = {
    date: info.date,
    did: deviceId,
    playerVersion: player.packVersion,
    ...Object.fromEntries(
      Object.entries(optional).filter(([, value]) => value !== undefined && value !== ""),
    ),
    userAgent: navigator.userAgent,
    summary: player.audienceStat,
  };
  // Masking the finished text also reaches addresses deep inside the summary.
  return maskAddresses(JSON.stringify(record));
}
