import { InternalEventEmitter } from "../util/emitter.ts";
import { logger } from "../util/log.ts";
import { isMediaPlaySegmentEqual, type MediaPlaySegment } from "../util/ranges.ts";
import { InternalEvents, type MediaPoolEventPayloads } from "../vocabulary/events.ts";
import {
  type CreateAudioSourceNode,
  MediaCacheItem,
  type MediaStorage,
  type MediaType,
} from "./media-cache-item.ts";

/** Elements that nobody used for so long are dropped. */
const FREE_ITEM_TIMEOUT = 30 * 60 * 1000;
const TAG = "[MediaCache]";

/** A holder's handle of a pooled element. */
export interface MediaObject<Media = HTMLVideoElement | HTMLImageElement> {
  readonly uuid: string;
  readonly media: Media;
  /** Where the sound of the element enters the player's audio graph, if it does. */
  readonly mediaElementAudioSourceNode: AudioNode | undefined;
  /** Whether the element can show the picture of its current time. */
  getReady(): boolean;
  /** Whether the element hasn't read the header of its film or sound yet. */
  isReading(): boolean;
  /**
   * Whether the medium can't be loaded, as "mediaObjectFatalError" tells once. It is tried again now and
   * then; "mediaObjectRecovered" tells when it has come after all.
   */
  hasFailed(): boolean;
  /** Tries it again sooner. */
  tryAgain(): void;
  /** Source seconds that the element shows; 0 for images. */
  getPts(): number;
  /** The holder's own note. */
  playing: boolean;
}

export type VideoObject = MediaObject<HTMLVideoElement>;
export type ImageObject = MediaObject<HTMLImageElement>;

/**
 * The media elements of one player. Making an element and buffering its source is slow, so holders
 * that play the same span of a medium share one, and elements given back wait for the next holder.
 */
export class MediaCache extends InternalEventEmitter<MediaPoolEventPayloads> {
  private readonly inUse = new Map<string, MediaCacheItem>();
  /** Oldest first. */
  private free: MediaCacheItem[] = [];
  private dataReadyState: number = HTMLMediaElement.HAVE_CURRENT_DATA;
  private sweep: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly createAudioSourceNode: CreateAudioSourceNode,
    private readonly storage: MediaStorage,
  ) {
    super();
    this.on(InternalEvents.MEDIA_ELEMENT_READY_STATE_CHECK_INERNAL_EVENT, (media) => {
      for (const [uuid, element] of this.inUse)
        if (element.media === media && element.isReady(this.dataReadyState))
          this.emit(InternalEvents.MEDIA_OBJECT_STATE_CHANGE_INERNAL_EVENT, { uuid, ready: true });
    });
  }

  /** The `readyState` from which on a video counts as ready. */
  setDataReadyState(readyState: number): void {
    this.dataReadyState = readyState;
  }

  /** Whether any element in use hasn't read the header of its film or sound yet. */
  get isReading(): boolean {
    return [...this.inUse.values()].some((element) => element.isReading);
  }

  /** An element for a web address or a path in the engine's file system. Give it back after use. */
  fetchMediaObject(
    address: string,
    type: MediaType.IMAGE_MEDIA_TYPE,
    segment: MediaPlaySegment,
  ): ImageObject;
  fetchMediaObject(
    address: string,
    type: MediaType.VIDEO_MEDIA_TYPE | MediaType.AUDIO_MEDIA_TYPE,
    segment: MediaPlaySegment,
  ): VideoObject;
  fetchMediaObject(address: string, type: MediaType, segment: MediaPlaySegment): MediaObject {
    const isUsable = (element: MediaCacheItem) =>
      element.address === address && element.mediaType === type && !element.hasFailed;
    const shared = [...this.inUse.values()].find(
      (element) =>
        isUsable(element) &&
        element.playSegments.some((held) => isMediaPlaySegmentEqual(held, segment)),
    );
    if (shared) logger.d(TAG, "reuse same play segment media");
    const element = shared ?? this.takeFree(isUsable) ?? this.create(address, type);
    if (!shared) {
      element.uuid = crypto.randomUUID();
      this.inUse.set(element.uuid, element);
    }
    element.playSegments.push(segment);

    const { uuid, media, audioSourceNode: mediaElementAudioSourceNode } = element;
    return {
      uuid,
      media,
      mediaElementAudioSourceNode,
      getReady: () => element.isReady(this.dataReadyState),
      isReading: () => element.isReading,
      hasFailed: () => element.hasFailed,
      tryAgain: () => element.tryAgain(),
      getPts: () => element.pts,
      playing: false,
    };
  }

  /** Takes back what a holder fetched with this segment. */
  givebackMediaObject(uuid: string, segment: MediaPlaySegment): void {
    const element = this.inUse.get(uuid);
    if (!element) return;
    logger.d(TAG, `giveback ${uuid} ${element.address}`);
    const { playSegments } = element;
    const held = playSegments.findIndex((other) => isMediaPlaySegmentEqual(other, segment));
    if (held < 0) return;
    playSegments.splice(held, 1);
    if (playSegments.length > 0) return;

    this.inUse.delete(uuid);
    if (element.hasFailed) {
      element.drop();
      return;
    }
    element.lastUseTime = performance.now();
    this.free.push(element);
    clearTimeout(this.sweep);
    this.sweep = setTimeout(() => this.dropUnused(), FREE_ITEM_TIMEOUT + 1000);
  }

  /** Drops every element, also those in use. */
  destroy(): void {
    clearTimeout(this.sweep);
    for (const element of [...this.inUse.values(), ...this.free]) element.drop();
    this.inUse.clear();
    this.free = [];
    this.removeAllListeners();
  }

  private takeFree(isUsable: (element: MediaCacheItem) => boolean): MediaCacheItem | undefined {
    const element = this.free.find(isUsable);
    if (!element) return undefined;
    this.free = this.free.filter((other) => other !== element);
    logger.d(TAG, `reuse free item type: ${element.mediaType}`);
    return element;
  }

  private create(address: string, type: MediaType): MediaCacheItem {
    return new MediaCacheItem(address, type, this, this.storage, this.createAudioSourceNode);
  }

  private dropUnused(): void {
    const oldest = performance.now() - FREE_ITEM_TIMEOUT;
    const isUnused = ({ lastUseTime }: MediaCacheItem) => lastUseTime < oldest;
    for (const element of this.free.filter(isUnused)) {
      logger.i(TAG, `free address:${element.address} type:${element.mediaType}`);
      element.drop();
    }
    this.free = this.free.filter((element) => !isUnused(element));
  }
}
