import { BMVideoProjectModel, type Color, type PaddingAreaOptions } from "#draft";
import type { SourceSize } from "#editor-kernel/contract";
import { deepCopy } from "../draft/deep-copy.ts";
import { errorToString, logger } from "../util/log.ts";
import { clamp } from "../util/numbers.ts";
import { InternalEvents, KEvents } from "../vocabulary/events.ts";
import { isVolume, soundingAssets } from "./draft-volumes.ts";
import { Playback, type PlaybackOptions } from "./playback.ts";
import { type PlaybackStats, PlaybackStatsLogger } from "./playback-stats.ts";
import { createPlayerParts, type PlayerPartOptions, type PlayerParts } from "./player-parts.ts";

const TAG = "[PreviewPlayer]";

export interface PreviewPlayerOptions extends PlayerPartOptions, PlaybackOptions, PlayerConfig {
  /** Attached at once. */
  canvas?: HTMLCanvasElement;
  antialias?: boolean;
}

interface PlayerConfig {
  /** At the end of the draft, play on from 0. */
  loop?: boolean;
  /** A seek while playing goes on playing. */
  autoPlay?: boolean;
}

/** Previews a draft on a canvas, with sound. Times are seconds. */
export class PreviewPlayerImpl extends Playback<PlayerParts> {
  readonly on = this.listeners.on.bind(this.listeners);
  readonly once = this.listeners.once.bind(this.listeners);
  readonly off = this.listeners.off.bind(this.listeners);
  readonly emit = this.listeners.emit.bind(this.listeners);
  readonly removeAllListeners = this.listeners.removeAllListeners.bind(this.listeners);

  private draft: BMVideoProjectModel | undefined;
  private lastLoad: Promise<boolean> = Promise.resolve(true);
  private readonly stats: PlaybackStatsLogger;
  private readonly contextAttributes: WebGLContextAttributes;

  constructor(options: PreviewPlayerOptions) {
    super(createPlayerParts(options), options);
    const { events } = this.parts;
    this.stats = new PlaybackStatsLogger(events);
    this.contextAttributes = { depth: true, stencil: true, antialias: options.antialias ?? false };
    events.on(InternalEvents.PLAYER_CANVAS_RESIZE_BEGIN, () => this.lockRender());
    events.on(InternalEvents.PLAYER_CANVAS_RESIZE_END, () => this.unlockRender());
    events.on(InternalEvents.PLAYER_CANVAS_RESIZED, () => this.onCanvasResized());
    this.parts.pool.on(InternalEvents.MEDIA_OBJECT_RECOVERED_INTERNAL_EVENT, () => {
      if (!this.playing) this.forceRefresh();
    });
    this.run("suspend", this.clock.suspend());
    if (options.canvas) this.attachCanvas(options.canvas);
    this.updateConfig(options);
  }

  get duration(): number {
    return this.clock.duration;
  }

  getStats(): PlaybackStats {
    return this.stats.getStats();
  }

  updateConfig({ loop, autoPlay }: PlayerConfig): void {
    if (loop !== undefined) this.loop = loop;
    if (autoPlay !== undefined) this.autoPlay = Boolean(autoPlay);
  }

  /**
   * Takes over a draft and shows it. False for one that is refused: the draft before it stays. With
   * `verify` its fields are checked first.
   */
  async setEditorDraft(draft: BMVideoProjectModel, verify?: boolean): Promise<boolean> {
    const fault = verify === true ? BMVideoProjectModel.verify(draft) : null;
    if (fault === null) return this.loadSafely(() => draft);
    logger.w(TAG, `invalidMessage: ${fault}`);
    return false;
  }

  /** What every clip of the main track shows around its picture. False when the change is refused. */
  async updatePaddingAreaOptions(options: PaddingAreaOptions): Promise<boolean> {
    return this.loadSafely(() => {
      const draft = deepCopy(this.draft);
      if (!draft) logger.w(TAG, "draft is null");
      for (const { base } of draft?.trackAssets ?? [])
        if (base) base.paddingAreaOptions = deepCopy(options);
      return draft;
    });
  }

  seek(playbackTime: number): boolean {
    const isSent = this.send({ type: "seek", playbackTime });
    if (!isSent) logger.w(`${TAG}[seek]`, "fail state:", this.stateName);
    return isSent;
  }

  async play(): Promise<boolean> {
    const isSent = this.send({ type: "play" });
    if (!isSent) logger.w(`${TAG}[play]`, "fail state:", this.stateName);
    return isSent;
  }

  pause(): void {
    if (!this.send({ type: "pause" })) logger.w(`${TAG}[pause]`, "fail state:", this.stateName);
  }

  /** Volumes from 0 to 1, by asset id; heard at once. */
  updateAssetsVolume(volumes: Readonly<Record<string, number>>): void {
    if (!this.draft) {
      logger.w(`${TAG}[updateAssetsVolume]`, "draft is null");
      return;
    }
    for (const asset of soundingAssets(this.draft)) {
      const id = String(asset.base?.id);
      const volume = Object.hasOwn(volumes, id) ? volumes[id] : undefined;
      if (volume === undefined) continue;
      if (isVolume(volume)) asset.volume = volume;
      else logger.w(`${TAG}[updateAssetsVolume]`, `invalid volume ${volume} of asset ${id}`);
    }
    this.parts.model.setVideoProjectModel(this.draft);
    this.announceDraft(this.draft);
  }

  updateAllAssetsVolume(volume: number): void {
    if (!this.draft || !isVolume(volume)) {
      const fault = this.draft ? `invalid volume ${volume}` : "draft is null";
      logger.w(`${TAG}[updateAllAssetsVolume]`, fault);
      return;
    }
    for (const asset of soundingAssets(this.draft)) asset.volume = volume;
    this.announceDraft(this.draft);
  }

  /** Volume of the whole preview. */
  setGainVolume(value: number): void {
    const gain = this.parts.outputGain?.gain;
    if (gain) gain.value = clamp(value, gain.minValue, gain.maxValue);
  }

  /** Tells the size of a picture or film in the engine's files. */
  setFilePathAssetInfo(path: string, assetInfo: SourceSize): Promise<void> {
    return this.parts.renderer.setFilePathAssetInfo(path, assetInfo);
  }

  attachCanvas(canvas: HTMLCanvasElement): void {
    this.run("attachCanvas", this.parts.renderer.attachCanvas(canvas, this.contextAttributes));
  }

  detachCanvas(): void {
    this.pause();
    this.run("detachCanvas", this.parts.renderer.detachCanvas());
  }

  eraseCanvas(color: Color): void {
    this.run("eraseCanvas", this.parts.renderer.eraseCanvas(color));
  }

  /** Frees all that the player owns. It can't be used again. */
  destroy(): void {
    const { renderer, videoDecoder, audioDecoder, pool, audio } = this.parts;
    this.listeners.removeAllListeners();
    if (this.playing) this.pause();
    this.stopMachine();
    this.lockRender();
    this.run("destroy", renderer.destroy());
    videoDecoder.destroy();
    audioDecoder.destroy();
    pool.destroy();
    this.run("close", audio.close());
  }

  /**
   * Loads one draft after the other; `take` gives it when its turn comes. If it is refused, the last
   * good one is loaded again, unless a newer one waits already. No frame is drawn meanwhile.
   */
  private async loadSafely(take: () => BMVideoProjectModel | undefined): Promise<boolean> {
    this.lockRender();
    const takeTurn = async () => {
      const previous = this.draft;
      const draft = take();
      if (!draft) return false;
      if (await this.load(draft)) {
        this.frames.renderDraftIsDirty = true;
        return true;
      }
      logger.e(TAG, "loadDraft fail", JSON.stringify(draft));
      this.draft = previous;
      const isNewest = this.lastLoad === turn;
      if (isNewest && !(await this.load(previous)))
        logger.e(TAG, "loadPrevDraft fail", JSON.stringify(previous));
      return false;
    };
    const turn = this.lastLoad.then(takeTurn, takeTurn);
    this.lastLoad = turn;
    try {
      return await turn;
    } finally {
      this.unlockRender();
    }
  }

  private async load(draft: BMVideoProjectModel | undefined): Promise<boolean> {
    this.tell(KEvents.DRAFT_PRELOAD_EVENT);
    try {
      if (!(await this.parts.renderer.setVideoProjectModel(draft)) || !draft)
        throw new Error("renderEngine set model fail");
      this.draft = draft;
      this.parts.model.setVideoProjectModel(draft);
      await this.loadDecoders();

      this.frames.forgetLastFrame();
      this.clock.duration = this.parts.renderer.getVideoProjectDuration();
      if (!this.playing) this.seek(this.clock.offset);
      this.tell(KEvents.DRAFT_PARSED_SUCC_EVENT);
      this.announceDraft(draft);
      return true;
    } catch (error) {
      logger.w(TAG, "get exception: ", errorToString(error));
      this.tell(KEvents.DRAFT_PARSED_FAIL_EVENT);
      return false;
    }
  }

  private async loadDecoders(): Promise<void> {
    const { renderer, videoDecoder, audioDecoder } = this.parts;
    await Promise.all([
      renderer.getDecodeProjects().then((projects) => videoDecoder.loadDecodeProjects(projects)),
      renderer
        .getTrackVideoDecodeTimelines()
        .then((timelines) => videoDecoder.loadDecodeTimelines(timelines)),
      renderer
        .getTrackAudioDecodeTimelines()
        .then((timelines) => audioDecoder.loadDecodeTimelines(timelines)),
    ]);
  }

  private announceDraft(draft: BMVideoProjectModel): void {
    const { duration } = this;
    this.parts.events.emit(InternalEvents.PLAY_DRAFT_UPDATED_EVENT, { draft, duration });
  }

  private onCanvasResized(): void {
    this.run("renderCurrent", this.parts.renderer.renderCurrent());
    this.frames.renderIsDirty = true;
    if (!this.playing) this.seek(this.clock.offset);
  }

  /** Nobody waits for this work, so its failure is only logged. */
  private run(name: string, work: Promise<unknown>): void {
    work.catch((error) => logger.e(`${TAG}[${name}]`, errorToString(error)));
  }
}

export function createPreviewPlayer(options: PreviewPlayerOptions): PreviewPlayerImpl {
  return new PreviewPlayerImpl(options);
}
