import { reporter } from "#app";
import { store } from "#app/store";
import { BMVideoProjectModel, EPSILON } from "#draft";
import {
  createPreviewPlayer,
  KEvents,
  PlaybackState,
  type PreviewPlayerImpl,
} from "#editor-kernel";
import { trackModel2Draft } from "../model/draft-conversion.ts";
import { isSameEdit } from "../model/media-overview.ts";
import { FRAME_DURATION } from "../model/time-grid.ts";
import type { TrackModel } from "../model/track-model.ts";
import { fontListAtom } from "../state/caption-style.ts";
import { aspectRatioAtom } from "../state/model.ts";
import { currentTimeAtom, durationAtom, playheadAtom, soughtTimeAtom } from "../state/playback.ts";
import { previewAddress, projectMetaAtom } from "../state/project.ts";
import { transcriptAtom } from "../state/transcript.ts";
import { blockmere, type FontFile } from "./engine/blockmere.ts";
import { canDraw } from "./engine/can-draw.ts";
import { withFilmCaptions } from "./film-captions.ts";
import { HostMessageErrorCode, postHostMessage } from "./host-message.ts";
import type { PreviewPlayerHandle } from "./preview-player-handle.ts";

/** What the page hears of the preview. */
export interface PreviewEvents {
  /** The playhead was moved by the page; a time follows once its frame is drawn. */
  onSeek?: () => void;
  /** A changed draft was taken; a time follows once its frame is drawn. */
  onDraftTaken?: () => void;
  /** While it plays, the next picture isn't there yet; a time or a pause follows. */
  onBuffering?: () => void;
  /** Seconds. */
  onCurrentTimeChange?: (time: number) => void;
  onStatusChange?: (status: "playing" | "paused") => void;
  /** After every load: the draft, or nothing when it was refused. */
  onLoadModel?: (draft?: BMVideoProjectModel) => void;
  /** Stores files that the first draft needs in the engine; awaited before it is loaded. */
  onInit?: (model: TrackModel) => Promise<void>;
  /** The first draft is on the canvas. */
  onReady?: () => void;
  /** So is this later one. */
  onRerendered?: (model: TrackModel) => void;
  /** No player could be made. The next change of the draft tries again. */
  onStartFailed?: () => void;
}

/** So long the first frame waits for its font and background; what comes later is drawn then. */
const PATIENCE = 10_000;
/** Milliseconds. A hidden page draws no frame at all. */
const LONGEST_FRAME = 100;

/** The player of one canvas. Drafts may change faster than they load: the newest one is loaded next. */
export class PreviewSession implements PreviewPlayerHandle {
  isReady = false;
  private player: PreviewPlayerImpl | undefined;
  /** The newest draft, the one that the player is given, and the one that it has taken. */
  private model: TrackModel | undefined;
  private offered: TrackModel | undefined;
  private loaded: TrackModel | undefined;
  /** Where the film is read. */
  private film = store.get(projectMetaAtom).file_url;
  private isLoading = false;
  private isOutdated = false;
  private hasFiles = false;
  private isEnded = false;
  private readonly subscriptions: (() => void)[];

  /** @param events gives the latest listeners */
  constructor(
    private readonly canvas: HTMLCanvasElement,
    private readonly events: () => PreviewEvents,
  ) {
    this.subscriptions = [
      blockmere.onAssetMapChange((assets) => {
        for (const [path, size] of assets) void this.player?.setFilePathAssetInfo(path, size);
      }),
      blockmere.onFontStored((id) => {
        if (this.model && fontsOf(this.model).has(id)) this.reload();
      }),
      store.sub(fontListAtom, () => this.storeFonts()),
      store.sub(projectMetaAtom, () => this.readFilmAnew()),
      // Captions may need other lines in another frame.
      store.sub(aspectRatioAtom, () => this.reload()),
    ];
  }

  /** Shows a draft, which stops playback. Without a film there is none: the last one waits at its start. */
  show(model: TrackModel): void {
    if (!model.main[0]?.length) {
      console.warn("The draft has no film: the preview keeps the last one");
      this.pause();
      this.soughtTime = undefined;
      this.player?.seek(0);
      return;
    }
    // Thumbnails that arrive don't disturb who is watching.
    if (this.model && isSameEdit(this.model, model)) return;
    this.model = model;
    this.pause();
    this.reload();
  }

  seek(seconds: number): void {
    const time = Math.min(Math.max(seconds, 0), store.get(durationAtom));
    const shownTime = store.get(currentTimeAtom);
    if (isSameTime(time, this.soughtTime ?? shownTime)) return;
    this.player?.seek(time);
    if (isSameTime(time, shownTime)) {
      // Its frame is still on the canvas and isn't drawn again.
      this.soughtTime = undefined;
      this.events().onCurrentTimeChange?.(time);
    } else {
      this.soughtTime = time;
      this.events().onSeek?.();
    }
  }

  play(): void {
    const { player } = this;
    // Of a draft without a film, the player still holds the one before.
    if (!player || store.get(durationAtom) === 0) return;
    if (Math.abs(store.get(durationAtom) - store.get(playheadAtom)) < FRAME_DURATION) this.seek(0);
    void player.play();
    // A seek goes on playing only with `autoPlay`.
    if (player.getStats().playbackState === PlaybackState.Playing)
      player.updateConfig({ autoPlay: true });
  }

  pause(): void {
    this.player?.pause();
    if (this.player?.getStats().playbackState === PlaybackState.Paused)
      this.player.updateConfig({ autoPlay: false });
  }

  updateVolume(volumes: Record<string, number>): void {
    this.player?.updateAssetsVolume(volumes);
  }

  /** Frees the player; the engine stays for the next session. */
  end(): void {
    this.isEnded = true;
    for (const unsubscribe of this.subscriptions) unsubscribe();
    this.soughtTime = undefined;
    this.player?.detachCanvas();
    this.player?.destroy();
    this.player = undefined;
  }

  private get soughtTime(): number | undefined {
    return store.get(soughtTimeAtom);
  }
  private set soughtTime(time: number | undefined) {
    store.set(soughtTimeAtom, time);
  }

  /** A lighter copy of the film has come. */
  private readFilmAnew(): void {
    const { file_url } = store.get(projectMetaAtom);
    if (file_url === this.film) return;
    this.film = file_url;
    if (this.model) this.reload();
  }

  private reload(): void {
    this.isOutdated = true;
    if (!this.isLoading) void this.loadNewest();
  }

  private async loadNewest(): Promise<void> {
    this.isLoading = true;
    try {
      if (!this.player && this.model) await this.start(this.model);
      while (this.isOutdated && this.player) {
        // The page itself shows an edit first: a long draft takes a while to load.
        if (this.isReady) await pageDrawn();
        this.isOutdated = false;
        if (this.player && this.model) await this.load(this.player, this.model);
      }
    } catch (error) {
      if (this.isEnded) return;
      console.error("The preview can't start:", error);
      this.events().onStartFailed?.();
    } finally {
      this.isLoading = false;
    }
    // The draft may have grown: only now the player can go where it was sent before.
    if (this.soughtTime !== undefined) this.player?.seek(this.soughtTime);
  }

  private async start(model: TrackModel): Promise<void> {
    if (!canDraw()) throw new Error("There is no WebGL");
    await blockmere.asyncInitBlockmere();
    await waitAtMost(PATIENCE, this.storeFonts());
    const { instance } = blockmere;
    if (this.isEnded || !instance) return;

    const player = createPreviewPlayer({
      displayRefreshInterval: 1,
      displayRefreshRateFactor: 1 / FRAME_DURATION,
      blockmereModule: instance,
      canvas: this.canvas,
      useNewMtvd2: true,
      loop: false,
    });
    this.player = player;
    this.listen(player);
    await waitAtMost(PATIENCE, this.storeFiles(model));
  }

  /** Stores what the draft needs beside its fonts. After a failure the next load tries again. */
  private async storeFiles(model: TrackModel): Promise<void> {
    if (this.hasFiles) return;
    this.hasFiles = true;
    try {
      await this.events().onInit?.(model);
      if (this.loaded) this.reload();
    } catch (error) {
      this.hasFiles = false;
      console.error("The background picture is missing:", error);
    }
  }

  /** Fetches the font of the first caption. The others come after the first picture. */
  private async storeFonts(): Promise<void> {
    const fonts = captionFonts();
    const wanted = this.model?.subtitle[0]?.[0]?.base.compInfo.layerInfos[0]?.textInfo.fontId;
    blockmere.prepareAllFont(fonts);
    await blockmere.storeFont(fonts.filter(({ fontId }) => fontId === wanted));
    if (this.isReady) void this.storeOtherFonts();
  }

  /** One by one while the page rests: to take in a large font lasts longer than a frame. */
  private async storeOtherFonts(): Promise<void> {
    for (const font of captionFonts()) {
      await new Promise((resolve) => requestIdleCallback(resolve, { timeout: PATIENCE }));
      if (this.isEnded) return;
      await blockmere.storeFont([font]);
    }
  }

  private listen(player: PreviewPlayerImpl): void {
    player.on(KEvents.PLAYBACK_TIME_UPDATE, (time) => {
      // While a draft is loaded, the player may still show the end of a shorter one.
      if (!this.isLoading) this.soughtTime = undefined;
      this.events().onCurrentTimeChange?.(time);
    });
    player.on(KEvents.PLAYBACK_START, () => this.events().onStatusChange?.("playing"));
    player.on(KEvents.PLAYBACK_PAUSE, () => this.events().onStatusChange?.("paused"));
    player.on(KEvents.PLAYBACK_BUFFERING, () => this.events().onBuffering?.());
    player.on(KEvents.DRAFT_PARSED_SUCC_EVENT, () => {
      this.loaded = this.offered;
      this.events().onDraftTaken?.();
    });
    player.on(KEvents.DRAFT_PARSED_FAIL_EVENT, () => {
      // The player goes back to the draft before.
      this.offered = this.loaded;
      reportRefusal();
    });
    player.on(KEvents.DRAFT_FIRST_FRAME_RENDERED, () => {
      const { onReady, onRerendered } = this.events();
      if (!this.isReady) {
        this.isReady = true;
        void this.storeOtherFonts();
        onReady?.();
      } else if (this.loaded) onRerendered?.(this.loaded);
    });
  }

  private async load(player: PreviewPlayerImpl, model: TrackModel): Promise<void> {
    blockmere.storeUsedFonts(fontsOf(model));
    void this.storeFiles(model);
    let shown: BMVideoProjectModel | undefined;
    try {
      const edit = { draft: model, transcript: store.get(transcriptAtom) };
      const shownModel = withFilmCaptions(edit, store.get(aspectRatioAtom));
      const draft = trackModel2Draft(shownModel, undefined, [(path) => previewAddress(path)]);
      const fault = BMVideoProjectModel.verify(draft);
      if (fault) {
        console.error("The draft is broken:", fault);
        reportRefusal();
      } else {
        this.offered = model;
        if (await player.setEditorDraft(draft)) shown = draft;
      }
    } catch (error) {
      if (this.isEnded) return;
      console.error("Error in loadDraft:", error);
      player.eraseCanvas({ red: 0, green: 0, blue: 0, alpha: 0 });
    }
    if (!this.isEnded) this.events().onLoadModel?.(shown);
  }
}

function reportRefusal(): void {
  const message = "draft parsed failed";
  postHostMessage("error", { code: HostMessageErrorCode.RENDER_ERROR, message });
  reporter.onPlayerError();
}

function captionFonts(): FontFile[] {
  return store.get(fontListAtom).map(({ id, url, path }) => ({
    url,
    fontId: String(id),
    fontPath: path,
  }));
}

/** Ids of the fonts that the texts of a draft name. */
function fontsOf({ text, subtitle }: TrackModel): Set<string> {
  const ids = new Set<string>();
  for (const { base } of [...text, ...subtitle].flat()) {
    const { fontId } = base.compInfo.layerInfos[0].textInfo;
    if (fontId) ids.add(fontId);
  }
  return ids;
}

function isSameTime(a: number, b: number): boolean {
  return Math.abs(a - b) < EPSILON;
}

/** Settles when the page shows what has changed on it. */
function pageDrawn(): Promise<void> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => setTimeout(resolve));
    setTimeout(resolve, LONGEST_FRAME);
  });
}

/** Settles with the work, or without it when that takes longer than some milliseconds. */
async function waitAtMost(milliseconds: number, work: Promise<unknown>): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeout = new Promise((resolve) => {
    timer = setTimeout(resolve, milliseconds);
  });
  await Promise.race([work, timeout]);
  clearTimeout(timer);
}
