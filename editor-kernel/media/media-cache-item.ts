import type { VeskPlayerKernel } from "#player/kernel";
import { isHttpUrl } from "../util/addresses.ts";
import type { InternalEventEmitter } from "../util/emitter.ts";
import { errorToString, logger } from "../util/log.ts";
import type { MediaPlaySegment } from "../util/ranges.ts";
import { isSafari } from "../util/web-view.ts";
import { InternalEvents, type MediaPoolEventPayloads } from "../vocabulary/events.ts";
import { takeFilmAhead } from "./film-ahead.ts";
import { newLoader, newVideo } from "./load-video.ts";

export enum MediaType {
  /** Pictures of a film, without its sound. */
  VIDEO_MEDIA_TYPE = "video",
  /** Sound of a film or a sound file. */
  AUDIO_MEDIA_TYPE = "audio",
  IMAGE_MEDIA_TYPE = "image",
}

/** Where local media are read from. */
export interface MediaStorage {
  getFileBlob(path: string): Promise<Blob>;
}

/** Leads the sound of an element into the player's audio graph; nothing when there is none. */
export type CreateAudioSourceNode = (media: HTMLMediaElement) => AudioNode | undefined;

type MediaPoolEvents = InternalEventEmitter<MediaPoolEventPayloads>;

/** How long the picture of before may outlast a seek. */
const OLD_PICTURE_MILLISECONDS = 100;
/** Films with fewer pictures a second wait out that time. */
const LONGEST_PICTURE_SECONDS = 1 / 20;

/** The browser doesn't tell when a new picture replaces the old one, so it is looked for so often. */
const LOOK_AGAIN_MILLISECONDS = 25;

/** What can't be loaded is tried again after this time, or at a seek if that is not too soon. */
const TRY_AGAIN_MILLISECONDS = 5000;
const SHORTEST_PAUSE_MILLISECONDS = 1000;

/** Larger local files are worth a line in the log. */
const FS_MAX_FILE_SIZE = 5 * 1204 * 1024;

const MEDIA_ELEMENT_MONITOR_EVENTS = [
  "loadedmetadata",
  "loadeddata",
  "canplay",
  "seeking",
  "seeked",
  "waiting",
  "playing",
  "error",
];

/** An element of the page that loads one medium, with all that has to go when it goes. */
export class MediaCacheItem {
  readonly media: HTMLVideoElement | HTMLImageElement;
  /** Where the sound enters the player's audio graph. */
  readonly audioSourceNode: AudioNode | undefined;
  /** Names the element while it is in use; another one each time. */
  uuid = "";
  /** One entry for each holder; equal ones may repeat. */
  readonly playSegments: MediaPlaySegment[] = [];
  /** When the last holder gave it back, on the page's clock. */
  lastUseTime = 0;

  /** The image has loaded. The browser calls a broken one "complete" too. */
  private isLoaded = false;
  /** It can't be shown for now. It is loaded anew now and then until it comes. */
  private isLost = false;
  /** The browser can play the film's sound, but not its pictures: to load it anew would change nothing. */
  private isSoundOnly = false;
  private lostTime = 0;
  private isLoading = true;
  private nextTry: ReturnType<typeof setTimeout> | undefined;
  /** When the last seek ended, on the page's clock; infinite until then. */
  private seekedTime = Number.NEGATIVE_INFINITY;
  /** The film has been seen to show the picture of its time since it was last loaded or sought. */
  private hasPicture = false;
  private nextLook: ReturnType<typeof setTimeout> | undefined;
  private loader: VeskPlayerKernel | undefined;
  /** Loads the element already. */
  private loaderAhead: VeskPlayerKernel | undefined;
  private objectAddress: string | undefined;
  private readonly listening = new AbortController();

  constructor(
    readonly address: string,
    readonly mediaType: MediaType,
    private readonly pool: MediaPoolEvents,
    private readonly storage: MediaStorage,
    createAudioSourceNode: CreateAudioSourceNode,
  ) {
    this.media = mediaType === MediaType.IMAGE_MEDIA_TYPE ? this.makeImage() : this.makeVideo();
    if (this.media instanceof HTMLVideoElement && mediaType === MediaType.AUDIO_MEDIA_TYPE)
      this.audioSourceNode = createAudioSourceNode(this.media);
    this.load();
  }

  get hasFailed(): boolean {
    return this.isLost;
  }

  /** The header of its film or sound isn't there yet. */
  get isReading(): boolean {
    const { media } = this;
    return media instanceof HTMLVideoElement && media.readyState === 0 && !this.isLost;
  }

  /** Seconds of what it shows. On a busy machine the pictures of a playing film stay behind its clock. */
  get pts(): number {
    const { media } = this;
    if (!(media instanceof HTMLVideoElement)) return 0;
    if (media.paused || media.videoWidth === 0) return media.currentTime;
    const delay = pictureDelay(media) ?? 0;
    return delay > LONGEST_PICTURE_SECONDS ? media.currentTime - delay : media.currentTime;
  }

  /** Loads a medium that has failed anew, unless that was tried a moment ago or nobody needs it. */
  tryAgain(): void {
    const isTooSoon = performance.now() - this.lostTime < SHORTEST_PAUSE_MILLISECONDS;
    const isNeeded = this.playSegments.length > 0 && !this.isSoundOnly;
    if (this.isLost && !this.isLoading && !isTooSoon && isNeeded) this.load();
  }

  isReady(dataReadyState: number): boolean {
    const { media } = this;
    if (this.isLost) return false;
    if (media instanceof HTMLImageElement) return this.isLoaded;
    if (media.readyState < dataReadyState || media.seeking) return false;
    const isReady = this.showsItsPicture(media);
    if (!isReady) this.lookAgain(media);
    return isReady;
  }

  drop(): void {
    this.listening.abort();
    clearTimeout(this.nextLook);
    clearTimeout(this.nextTry);
    this.loader?.destroy();
    this.audioSourceNode?.disconnect();
    this.media.removeAttribute("src");
    if (this.media instanceof HTMLVideoElement) this.media.load();
    this.media.remove();
    if (this.objectAddress) URL.revokeObjectURL(this.objectAddress);
  }

  private makeImage(): HTMLImageElement {
    const { signal } = this.listening;
    const image = new Image();
    image.crossOrigin = "anonymous";
    const onLoad = () => {
      this.isLoaded = true;
      this.onArrival();
      const change = { uuid: this.uuid, ready: true };
      this.pool.emit(InternalEvents.MEDIA_OBJECT_STATE_CHANGE_INERNAL_EVENT, change);
    };
    image.addEventListener("load", onLoad, { signal });
    image.addEventListener("error", () => this.fail(), { signal });
    return image;
  }

  private makeVideo(): HTMLVideoElement {
    const { signal } = this.listening;
    const isFilm = this.mediaType === MediaType.VIDEO_MEDIA_TYPE;
    const ahead = isFilm ? takeFilmAhead(this.address) : undefined;
    this.loaderAhead = ahead?.loader;
    const video = ahead?.video ?? newVideo(isFilm);
    const onSeek = () => {
      this.hasPicture = false;
      this.seekedTime = video.seeking ? Number.POSITIVE_INFINITY : performance.now();
    };
    for (const event of ["seeking", "seeked"]) video.addEventListener(event, onSeek, { signal });
    const onChange = () =>
      this.pool.emit(InternalEvents.MEDIA_ELEMENT_READY_STATE_CHECK_INERNAL_EVENT, video);
    for (const event of MEDIA_ELEMENT_MONITOR_EVENTS)
      video.addEventListener(event, onChange, { signal });
    video.addEventListener("error", () => this.fail(video.error?.message), { signal });
    const onData = () => {
      this.isSoundOnly = isFilm && video.videoWidth === 0;
      if (this.isSoundOnly) this.fail("its pictures can't be decoded");
      else this.onArrival();
    };
    video.addEventListener("loadeddata", onData, { signal });
    if (video.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA) onData();
    return video;
  }

  /** A moment after a load or a seek, there may be no picture yet, or still the one of before. */
  private showsItsPicture(video: HTMLVideoElement): boolean {
    if (this.mediaType === MediaType.AUDIO_MEDIA_TYPE) return true;
    if (video.videoWidth === 0) return false;
    if (this.hasPicture || !("VideoFrame" in globalThis)) return true;
    const delay = pictureDelay(video);
    if (delay === undefined) return false;
    const mayBeOld = performance.now() - this.seekedTime < OLD_PICTURE_MILLISECONDS;
    this.hasPicture = !mayBeOld || Math.abs(delay) <= LONGEST_PICTURE_SECONDS;
    return this.hasPicture;
  }

  /** Asks the pool to tell the holders when the picture is there. */
  private lookAgain(video: HTMLVideoElement): void {
    if (this.nextLook !== undefined || this.listening.signal.aborted) return;
    this.nextLook = setTimeout(() => {
      this.nextLook = undefined;
      this.pool.emit(InternalEvents.MEDIA_ELEMENT_READY_STATE_CHECK_INERNAL_EVENT, video);
    }, LOOK_AGAIN_MILLISECONDS);
  }

  private load(): void {
    this.isLoading = true;
    if (isHttpUrl(this.address)) this.loadRemote();
    else void this.loadLocal();
  }

  private loadRemote(): void {
    const { address, media } = this;
    if (media instanceof HTMLImageElement) {
      media.src = address;
    } else {
      this.loader?.destroy();
      const { loaderAhead } = this;
      this.loaderAhead = undefined;
      this.loader = loaderAhead ?? newLoader(media, address);
      // Without an error of the element: what fills its buffers may fail too.
      this.loader.on("error", ({ reason }) => this.fail(reason));
      if (!loaderAhead) this.loader.load();
      if (isSafari()) placeOutOfSight(media);
    }
    logger.i("[MediaCache]", `http createCacheItem ${this.mediaType}`);
  }

  private async loadLocal(): Promise<void> {
    try {
      const file = await this.storage.getFileBlob(this.address);
      if (this.listening.signal.aborted) return;
      if (file.size > FS_MAX_FILE_SIZE)
        logger.e("[MediaCache]", `load file ${this.address} size:${file.size}`);
      if (this.objectAddress) URL.revokeObjectURL(this.objectAddress);
      this.objectAddress = URL.createObjectURL(file);
      this.media.src = this.objectAddress;
    } catch (error) {
      logger.e("[MediaCache]", `load file ${this.address}`, errorToString(error));
      if (!this.listening.signal.aborted) this.fail();
    }
  }

  private fail(reason = ""): void {
    logger.e("[MediaCache]", `${this.mediaType} can't be loaded: ${this.address}`, reason);
    this.isLoading = false;
    this.lostTime = performance.now();
    clearTimeout(this.nextTry);
    this.nextTry = setTimeout(() => this.tryAgain(), TRY_AGAIN_MILLISECONDS);
    if (this.isLost) return;
    this.isLost = true;
    const { uuid } = this;
    this.pool.emit(InternalEvents.MEDIA_OBJECT_FATAL_ERROR_INTERNAL_EVENT, { uuid });
  }

  private onArrival(): void {
    this.isLoading = false;
    if (!this.isLost) return;
    this.isLost = false;
    const { uuid } = this;
    this.pool.emit(InternalEvents.MEDIA_OBJECT_RECOVERED_INTERNAL_EVENT, { uuid });
  }
}

/** By how many seconds the picture that a film shows is older than its clock; nothing without a picture. */
function pictureDelay(video: HTMLVideoElement): number | undefined {
  try {
    const picture = new VideoFrame(video);
    const delay = video.currentTime - picture.timestamp / 1e6;
    picture.close();
    return delay;
  } catch {
    return undefined;
  }
}

/** Safari loads only what is in the page. */
function placeOutOfSight(video: HTMLVideoElement): void {
  Object.assign(video.style, {
    position: "absolute",
    top: "-9999px",
    left: "-9999px",
    width: "100px",
    height: "100px",
  });
  document.body.append(video);
}
