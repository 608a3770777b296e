import { BMAssetMediaType, type BMVideoProjectModel } from "#draft";
import type { SingleDecodeTimelineWrapper } from "../../engine/timelines.ts";
import { mayTakeElement } from "../../media/element-limit.ts";
import type { MediaCache } from "../../media/media-cache.ts";
import { type InternalEventEmitter, listen } from "../../util/emitter.ts";
import { type InternalEventPayloads, InternalEvents } from "../../vocabulary/events.ts";
import { type AudioEffects, gainCurve } from "./gain-curve.ts";
import { RunPlayer } from "./run-player.ts";
import { joinSpans, type SoundRun } from "./sound-run.ts";

const PLAIN: AudioEffects = { volume: 1, fadeInDuration: 0, fadeOutDuration: 0 };

/** Plays the sound of the draft in step with the player's clock. */
export class TrackAudioDecodeServiceImpl {
  /** In the order in which they begin. */
  private runs: SoundRun[] = [];
  /** Of the runs that are heard now or soon. */
  private players: RunPlayer[] = [];
  private effects = new Map<string, AudioEffects>();
  private mustSync = false;
  /** Of the last tick. */
  private time = 0;
  private readonly stopListening: () => void;

  constructor(
    private readonly events: InternalEventEmitter,
    private readonly pool: MediaCache,
    private readonly warmupSeconds: number,
  ) {
    this.stopListening = listen(events, {
      [InternalEvents.PLAY_START_INERNAL_EVENT]: ({ playbackOffset }) =>
        this.warmUp(playbackOffset),
      [InternalEvents.PLAY_TICK_UPDATE_PLAYBACKTIME_EVENT]: (tick) => this.onBeginRender(tick),
      [InternalEvents.PLAY_LOOP_REWIND_INTERNAL_EVENT]: () => this.releaseAll(),
      [InternalEvents.PLAY_STOP_INERNAL_EVENT]: () => this.releaseAll(),
      // Until then, reading the sound of a film would hold up its picture.
      [InternalEvents.PLAY_REST_INTERNAL_EVENT]: ({ playbackTime }) => this.warmUp(playbackTime),
      [InternalEvents.PLAY_DRAFT_UPDATED_EVENT]: ({ draft }) => this.setVideoProjectModel(draft),
    });
  }

  /** Sound that stays where it was plays on without a break. */
  loadDecodeTimelines(timelines: SingleDecodeTimelineWrapper[]): void {
    this.runs = timelines
      .flatMap(({ assetsDecodeTimespan }) => joinSpans(assetsDecodeTimespan))
      .sort((a, b) => a.start - b.start);
    const left = new Set(this.players);
    for (const run of this.runs) {
      const player = [...left].find((other) => other.fits(run, this.time));
      if (!player) continue;
      left.delete(player);
      player.goOnWith(run);
      this.shape(player);
    }
    for (const player of left) player.leave();
  }

  /** Volumes and fades are heard at once. */
  setVideoProjectModel(draft: BMVideoProjectModel): void {
    this.effects = effectsOf(draft);
    for (const player of this.players) this.shape(player);
  }

  /** Puts the sounds of the next tick exactly into place. */
  forceSyncPts(): void {
    this.mustSync = true;
  }

  destroy(): void {
    this.stopListening();
    this.releaseAll();
  }

  private onBeginRender(tick: InternalEventPayloads["playBeginRender"]): void {
    const { playing, playbackTime, timelineStart } = tick;
    this.time = playbackTime;
    const isFar = ({ start }: SoundRun) => playbackTime < start - this.warmupSeconds;
    this.release(this.players.filter((player) => player.isOver(playbackTime) || isFar(player.run)));
    if (playing) this.warmUp(playbackTime);
    for (const player of this.players) {
      if (playing) player.play(playbackTime, timelineStart, this.mustSync);
      else player.pauseMediaItem();
    }
    if (playing) this.mustSync = false;
  }

  /** Fetches the elements of what is heard soon, so that they have data when their time comes. */
  private warmUp(time: number): void {
    const played = new Set(this.players.map(({ run }) => run));
    for (const run of this.runs) {
      const isNear = run.start - this.warmupSeconds <= time && time < run.end;
      if (!isNear || played.has(run)) continue;
      const waiting = this.players.filter((player) => player.run.start > time).length;
      const isReading = this.players.some((player) => player.isReading);
      if (!mayTakeElement(waiting, isReading, run.start - time)) break;
      const player = new RunPlayer(run, this.pool, time);
      this.players.push(player);
      this.shape(player);
      if (!player.path) continue;
      const node = player.path.output;
      this.events.emit(InternalEvents.AUDIO_NODE_CONNECT_INERNAL_EVENT, { refId: idOf(run), node });
    }
  }

  private shape(player: RunPlayer): void {
    const effectsOf = (refId: string) => this.effects.get(refId) ?? PLAIN;
    player.setCurve(gainCurve(player.run.spans, effectsOf));
  }

  private releaseAll(): void {
    this.release(this.players);
  }

  private release(players: RunPlayer[]): void {
    for (const player of players) {
      const { path, run } = player;
      if (path) {
        const node = path.output;
        const refId = idOf(run);
        this.events.emit(InternalEvents.AUDIO_NODE_DISCONNECT_INERNAL_EVENT, { refId, node });
      }
      player.release();
    }
    this.players = this.players.filter((player) => !players.includes(player));
  }
}

/** Names a run in the log by its first asset. */
function idOf({ spans }: SoundRun): string {
  return spans[0]?.refId ?? "";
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
