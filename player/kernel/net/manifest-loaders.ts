import {
  AbstractDestroyable,
  type Destroyable,
  KEvents,
  LiveShiftType,
  MediaBox,
  PlaylistType,
  StreamType,
} from "#player/base";
import type { HlsManifestParsedData } from "../bus/kernel-events.ts";
import type { KernelContext } from "../context/kernel-context.ts";
import { isHlsBox } from "../source/box.ts";
import { filteringLevels } from "../source/filter-levels.ts";
import type { PlaylistLevel } from "../source/level.ts";
import { parseLevelSlice } from "../source/m3u8-parser.ts";
import { announceLevel, PlaylistLoader, type PlaylistRequest } from "./playlist-loader.ts";

const TAG = "mp-hls";

/** Answers in a row that a playlist has nothing new, after which it is read from its start. */
const MAX_EMPTY_ANSWERS = 5;

/** Fills the level context, and the levels in it with their fragments. */
export interface ManifestLoader extends Destroyable {
  /** "manifestLoaded" answers. */
  loadManifest(): void;
  /** The playlist of one level or track, announced by the event of its kind. */
  loadLevel(level: PlaylistLevel, type: StreamType, index: number): void;
}

const playlistTypes = {
  [StreamType.MAIN]: PlaylistType.LEVEL,
  [StreamType.AUDIO]: PlaylistType.AUDIO_TRACK,
  [StreamType.SUBTITLE]: PlaylistType.SUBTITLE_TRACK,
} as const;

/** The loader for a container; nothing when it has no playlists. */
export function createManifestLoader(context: KernelContext): ManifestLoader | undefined {
  const { box } = context.stat;
  if (box === MediaBox.unknown || isHlsBox(box)) return new HlsManifestLoader(context);
  return box === MediaBox.flv ? new FlvManifestLoader(context) : undefined;
}

/** Reads playlists from their addresses, or from the manifest that brought them along. */
class HlsManifestLoader extends AbstractDestroyable implements ManifestLoader {
  private readonly playlists: PlaylistLoader;

  constructor(private readonly context: KernelContext) {
    super();
    this.playlists = new PlaylistLoader(context);
    this.owned.push(
      this.playlists,
      context.evt
        .as("follow-up")
        .on(KEvents.HLS_MANIFEST_PARSED, (manifest) => this.onManifest(manifest)),
    );
  }

  loadManifest(): void {
    const { config, evt, lctx, logger, src, stat } = this.context;
    logger.i(TAG, "load manifest.");
    if (lctx.levels.length > 0) {
      evt.emit(KEvents.MANIFEST_LOADED, undefined);
      return;
    }
    this.request({
      url: String(src),
      type: PlaylistType.MANIFEST,
      level: 0,
      responseType: "text",
      credentials: config.credentials,
      headers: config.headers,
      progress: false,
      preferNative: stat.preferNativeLoader,
    });
  }

  loadLevel(level: PlaylistLevel, type: StreamType, index: number): void {
    const { context } = this;
    const { config, logger, stat } = context;
    logger.i(TAG, "load level. type:", type);
    if (level.m3u8Slice) {
      logger.i(TAG, "load level. parse m3u8 slice.", index);
      const details = parseLevelSlice(logger, level, type);
      if (details) announceLevel(context, type, { details, level: index });
      if (details?.live === false) return;
    }
    if (
      stat.liveShiftType === LiveShiftType.VESK &&
      level.size > 0 &&
      level.http416 < MAX_EMPTY_ANSWERS
    )
      logger.i(TAG, "load m3u8 range start:", level.size);
    this.request({
      url: level.currentUrl,
      type: playlistTypes[type],
      responseType: "text",
      level: level.index,
      id: level.urlId,
      levelDetails: level,
      progress: false,
      credentials: config.credentials,
      headers: config.headers,
      preferNative: stat.preferNativeLoader,
    });
  }

  private request(request: PlaylistRequest): void {
    const { context } = this;
    if (context.isLiveShiftVesk2) {
      const { liveShiftVesk2Params: params } = context.stat;
      request.url = context.getVesk2LiveShiftUrl(request.url, request.levelDetails);
      request.liveShiftVesk2Params = { ...params };
      // The number of a fragment serves one request.
      params.seqId = undefined;
    }
    this.playlists.load(request);
  }

  private onManifest(manifest: HlsManifestParsedData): void {
    const { evt, lctx } = this.context;
    const { levels, def, audioTracks, defAudio, subtitleTracks, defSubtitle } =
      filteringLevels(manifest);
    lctx.levels = levels;
    lctx.currentIdx = def;
    if (audioTracks) {
      lctx.audioTracks = audioTracks;
      lctx.audioIdx = defAudio ?? 0;
    }
    if (subtitleTracks) {
      lctx.subtitleTracks = subtitleTracks;
      lctx.subtitleIdx = defSubtitle ?? 0;
    }
    evt.emit(KEvents.MANIFEST_LOADED, undefined);
  }
}

/** Streams that were cut into FLV files: the manifest has told everything already. */
class FlvManifestLoader implements ManifestLoader {
  constructor(private readonly context: KernelContext) {}

  loadManifest(): void {
    this.context.evt.emit(KEvents.MANIFEST_LOADED, undefined);
  }

  loadLevel(): void {}

  destroy(): void {}
}
