import { BMAssetMediaType, type BMVideoProjectModel } from "#draft";
import type { MediaCache, VideoObject } from "../../media/media-cache.ts";
import { MediaType } from "../../media/media-element.ts";
import { isOutOfSync, placeElement, playElement, sourceTime } from "../../media/place-element.ts";
import type { InternalEventEmitter } from "../../util/emitter.ts";
import { logger } from "../../util/log.ts";
import {
  isMediaPlaySegmentEqual,
  isPtsInRangeLeftInclusiveRightExclusive,
  type MediaPlaySegment,
} from "../../util/ranges.ts";
import { isSafari } from "../../util/web-view.ts";
import { type InternalEventPayloads, InternalEvents } from "../../vocabulary/events.ts";
import { EPSILON } from "../../vocabulary/tolerances.ts";
import type { SingleDecodeTimelineWrapper } from "../timelines.ts";
import { AudioChain, type AudioEffects } from "./audio-chain.ts";

const TAG = "[TrackAudioDecodeService]";

const PLAIN: AudioEffects = { volume: 1, fadeInDuration: 0, fadeOutDuration: 0 };

/** One span of sound. */
interface MediaItem {
  readonly refId: string;
  readonly sourceUri: string;
  readonly playSegment: MediaPlaySegment;
  /** Held from the warm-up until the span has passed. */
  media?: VideoObject | undefined;
  /** The element plays. */
  isConnected: boolean;
  /** Only while connected, and only when the player has an audio graph. */
  chain?: AudioChain | undefined;
}

/** Plays the sound of the draft in step with the player's clock. */
export class TrackAudioDecodeServiceImpl {
  /** By asset id. */
  private readonly items = new Map<string, MediaItem>();
  private effects = new Map<string, AudioEffects>();
  private mustSync = false;

  constructor(
    private readonly events: InternalEventEmitter,
    private readonly pool: MediaCache,
    private readonly warmupSeconds: number,
  ) {
    events.on(InternalEvents.PLAY_START_INERNAL_EVENT, this.onPlayStart, this);
    events.on(InternalEvents.PLAY_TICK_UPDATE_PLAYBACKTIME_EVENT, this.onBeginRender, this);
    events.on(InternalEvents.PLAY_LOOP_REWIND_INTERNAL_EVENT, this.releaseAll, this);
    events.on(InternalEvents.PLAY_STOP_INERNAL_EVENT, this.releaseAll, this);
    events.on(InternalEvents.PLAY_DRAFT_UPDATED_EVENT, this.onDraftUpdate, this);
  }

  /** Spans that stay as they were play on without a break. */
  loadDecodeTimelines(timelines: SingleDecodeTimelineWrapper[]): void {
    const kept = new Set<string>();
    for (const span of timelines.flatMap(({ assetsDecodeTimespan }) => assetsDecodeTimespan)) {
      const { referenceId: refId, assetPath: sourceUri } = span;
      kept.add(refId);
      const playSegment = span.toPlaySegment(1);
      const item = this.items.get(refId);
      if (item?.sourceUri === sourceUri && isMediaPlaySegmentEqual(item.playSegment, playSegment)) {
        logger.d(`${TAG}[loadDecodeTimelines]`, `reuse refId: ${refId}`);
        continue;
      }
      if (item) this.release(item);
      this.items.set(refId, { refId, sourceUri, playSegment, isConnected: false });
    }
    for (const [refId, item] of this.items) {
      if (kept.has(refId)) continue;
      this.release(item);
      this.items.delete(refId);
    }
  }

  /** Volumes are heard at once, fades from the next start of their span on. */
  setVideoProjectModel(draft: BMVideoProjectModel): void {
    this.effects = effectsOf(draft);
    for (const item of this.items.values()) {
      const effects = this.effects.get(item.refId);
      if (effects) item.chain?.setVolume(effects.volume);
      else this.release(item);
    }
  }

  /** Puts the first sound of the next tick exactly into place. */
  forceSyncPts(): void {
    this.mustSync = true;
  }

  destroy(): void {
    this.events.off(InternalEvents.PLAY_START_INERNAL_EVENT, this.onPlayStart, this);
    this.events.off(InternalEvents.PLAY_TICK_UPDATE_PLAYBACKTIME_EVENT, this.onBeginRender, this);
    this.events.off(InternalEvents.PLAY_LOOP_REWIND_INTERNAL_EVENT, this.releaseAll, this);
    this.events.off(InternalEvents.PLAY_STOP_INERNAL_EVENT, this.releaseAll, this);
    this.events.off(InternalEvents.PLAY_DRAFT_UPDATED_EVENT, this.onDraftUpdate, this);
    this.releaseAll();
  }

  private onPlayStart({ playbackOffset }: InternalEventPayloads["playStart"]): void {
    this.warmUp(playbackOffset);
  }

  private onDraftUpdate({ draft }: InternalEventPayloads["playbackDurationUpdate"]): void {
    this.setVideoProjectModel(draft);
  }

  private onBeginRender({ playing, playbackTime }: InternalEventPayloads["playBeginRender"]): void {
    for (const item of this.items.values()) {
      if (!item.media) continue;
      const { start, duration } = item.playSegment;
      const end = start + duration;
      if (isPtsInRangeLeftInclusiveRightExclusive(playbackTime, start, end)) {
        if (playing) this.playOn(item, item.media, playbackTime);
      } else {
        this.pause(item);
      }
      if (playbackTime > end + EPSILON) this.release(item);
    }
    this.warmUp(playbackTime);
  }

  /** Fetches the elements of what is heard soon, so that they have data when their time comes. */
  private warmUp(time: number): void {
    for (const item of this.items.values()) {
      const { start, duration } = item.playSegment;
      const from = start - this.warmupSeconds;
      if (item.media || !isPtsInRangeLeftInclusiveRightExclusive(time, from, start + duration))
        continue;
      const { sourceUri, playSegment } = item;
      item.media = this.pool.fetchMediaObject(sourceUri, MediaType.AUDIO_MEDIA_TYPE, playSegment);
      placeElement(item.media.media, playSegment, Math.max(time, start));
    }
  }

  private playOn(item: MediaItem, { media }: VideoObject, time: number): void {
    const { playSegment } = item;
    const expected = sourceTime(playSegment, time);
    if (!item.isConnected) {
      this.connect(item);
    } else if (this.mustSync || (!isSafari() && isOutOfSync(media, expected))) {
      logger.i(TAG, `playOn adjust ${item.refId} from ${media.currentTime} to ${expected}`);
      this.mustSync = false;
    } else {
      return;
    }
    item.chain?.scheduleFade(time - playSegment.start);
    placeElement(media, playSegment, time);
    // An element that had reached its end has stopped by itself.
    if (media.paused) playElement(media, item.refId);
  }

  private connect(item: MediaItem): void {
    const { refId, playSegment, media } = item;
    const source = media?.mediaElementAudioSourceNode;
    logger.i(TAG, `playOn play ${refId}`);
    item.isConnected = true;
    if (!source) return;
    item.chain = new AudioChain(source, this.effects.get(refId) ?? PLAIN, playSegment.duration);
    const node = item.chain.output;
    this.events.emit(InternalEvents.AUDIO_NODE_CONNECT_INERNAL_EVENT, { refId, node });
  }

  private pause(item: MediaItem): void {
    if (!item.isConnected) return;
    item.isConnected = false;
    item.media?.media.pause();
    if (!item.chain) return;
    const { refId, chain } = item;
    const node = chain.output;
    this.events.emit(InternalEvents.AUDIO_NODE_DISCONNECT_INERNAL_EVENT, { refId, node });
    chain.disconnect();
    item.chain = undefined;
  }

  /** Pauses a span and gives its element back; the next warm-up fetches one again. */
  private release(item: MediaItem): void {
    this.pause(item);
    if (item.media) this.pool.givebackMediaObject(item.media.uuid, item.playSegment);
    item.media = undefined;
  }

  private releaseAll(): void {
    for (const item of this.items.values()) this.release(item);
  }
}

export function createTrackAudioDecodeService(
  events: InternalEventEmitter,
  pool: MediaCache,
  warmupSeconds = 5,
): TrackAudioDecodeServiceImpl {
  return new TrackAudioDecodeServiceImpl(events, pool, warmupSeconds);
}

/** By asset id, for everything that sounds. */
function effectsOf(draft: BMVideoProjectModel): Map<string, AudioEffects> {
  const effects = new Map<string, AudioEffects>();
  const { audioAssets = [], trackAssets = [], subTrackAssets = [] } = draft;
  for (const { base } of audioAssets) {
    const { fadeInDuration = 0, fadeOutDuration = 0 } = base ?? {};
    const volume = volumeOf(base?.volume);
    effects.set(String(base?.base?.id), { volume, fadeInDuration, fadeOutDuration });
  }
  for (const { base, mediaType } of [...trackAssets, ...subTrackAssets]) {
    const isSilent = mediaType === BMAssetMediaType.ASSET_MEDIA_TYPE_STATIC_IMAGE || base?.isMute;
    const volume = isSilent ? 0 : volumeOf(base?.volume);
    effects.set(String(base?.base?.id), { ...PLAIN, volume });
  }
  return effects;
}

/** A volume below 0 counts as none given. */
function volumeOf(volume: number | undefined): number {
  return volume !== undefined && volume >= 0 ? volume : 1;
}
