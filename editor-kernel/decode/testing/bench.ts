// The decode services with the parts of a player that they need, for tests.
import { onTestFinished, vi } from "vitest";
import type { BMVideoProjectModel } from "#draft";
import { loadRenderEngine } from "#platform/render-engine";
import { mediaAddress, secondOfColour } from "#testing/browser";
import { EditSceneVideoProjectBuilder } from "../../draft/builders/project-builder.ts";
import { binding } from "../../engine/binding.ts";
import { RenderEngine } from "../../engine/render-engine.ts";
import { MediaCache } from "../../media/media-cache.ts";
import { InternalEventEmitter } from "../../util/emitter.ts";
import { createTrackAudioDecodeService } from "../audio/service.ts";
import { type DecodedImageUnit, TargetOutputFormat } from "../video/decoded-image.ts";
import { ProjectModelStateImpl } from "../video/project-model-state.ts";
import { createTrackVideoDecodeService2 } from "../video/service.ts";
import { createTrackVideoDecodeService } from "../video-first/service.ts";

export const FRAME = 0.04;
/** How long a frame may take while tests play: a busy machine is no fault of the services. */
const PATIENCE = { timeout: 2000, interval: 1 };

interface BenchOptions {
  outputFormat?: TargetOutputFormat;
  isFirstGeneration?: boolean;
}

export class Bench {
  readonly events = new InternalEventEmitter();
  readonly context = new AudioContext();
  readonly output = this.context.createAnalyser();
  readonly model = new ProjectModelStateImpl();
  readonly pool = new MediaCache((media) => this.context.createMediaElementSource(media), {
    getFileBlob: (path) => Promise.reject(new Error(`${path} not found`)),
  });
  readonly audio = createTrackAudioDecodeService(this.events, this.pool);
  readonly video;
  /** Every video element made since the start. */
  readonly videos: HTMLVideoElement[] = [];
  private isPlaying = false;
  private readonly engine = RenderEngine.create();

  private constructor({
    outputFormat = TargetOutputFormat.ImageBitmap,
    isFirstGeneration = false,
  }: BenchOptions) {
    const { events, model, pool } = this;
    this.video = isFirstGeneration
      ? createTrackVideoDecodeService(events, pool, outputFormat)
      : createTrackVideoDecodeService2(events, model, pool, outputFormat);
    this.output.connect(this.context.destination);
    events.on("audioNodeConnect", ({ node }) => node.connect(this.output));
    events.on("audioNodeDisconnect", ({ node }) => node.disconnect(this.output));
    this.watchVideos();
  }

  static async start(options: BenchOptions = {}): Promise<Bench> {
    const locateFile = (name: string) => name;
    binding(await loadRenderEngine({ locateFile, print() {}, printErr() {} }));
    const bench = new Bench(options);
    onTestFinished(() => bench.destroy());
    return bench;
  }

  /** Those that show pictures; the others are heard. */
  get films(): HTMLVideoElement[] {
    return this.videos.filter((video) => video.muted);
  }

  load(draft: BMVideoProjectModel): void {
    if (!this.engine.setVideoProjectModel(draft)) throw new Error("The draft was refused");
    this.model.setVideoProjectModel(draft);
    this.video.loadDecodeProjects(this.engine.getDecodeProjects());
    this.video.loadDecodeTimelines(this.engine.getTrackVideoDecodeTimelines());
    this.audio.loadDecodeTimelines(this.engine.getTrackAudioDecodeTimelines());
    const duration = this.engine.getVideoProjectModelDuration();
    this.events.emit("playbackDurationUpdate", { draft, duration });
  }

  /** What a paused player shows at a time. */
  async still(time: number): Promise<DecodedImageUnit[]> {
    return vi.waitFor(
      async () => {
        this.tick(time, false);
        return this.video.fetchDecodedImageUnits(time, FRAME);
      },
      { timeout: 10_000, interval: 10 },
    );
  }

  /**
   * Plays at the pace of the audio clock, or of another one that gives timeline seconds. Each frame
   * goes to `onFrame`, a late one without pictures.
   */
  async play(
    from: number,
    to: number,
    onFrame: (units: DecodedImageUnit[]) => void = () => {},
    clock?: () => number,
  ): Promise<void> {
    await this.still(from);
    this.pool.setDataReadyState(HTMLMediaElement.HAVE_FUTURE_DATA);
    this.events.emit("playStart", { playbackOffset: from });
    await this.context.resume();
    const start = this.context.currentTime;
    const now = clock ?? (() => from + this.context.currentTime - start);
    this.isPlaying = true;
    for (let time = now(); this.isPlaying && time < to; time = now()) {
      this.tick(time);
      const fetch = () => this.video.fetchDecodedImageUnits(time, FRAME);
      const frame = vi.waitFor(fetch, PATIENCE);
      const units = await frame.catch(() => []);
      onFrame(units);
      for (const { image } of units) image.destroy();
      const rest = FRAME - (now() - time);
      await new Promise((resolve) => setTimeout(resolve, rest * 1000));
    }
  }

  tick(playbackTime: number, playing = true): void {
    const timelineStart = this.context.currentTime - playbackTime;
    this.events.emit("playBeginRender", { playing, playbackTime, timelineStart });
  }

  /** The user lets go of the playhead. */
  rest(playbackTime: number): void {
    this.events.emit("playRest", { playbackTime });
  }

  stop(): Promise<void> {
    this.isPlaying = false;
    this.pool.setDataReadyState(HTMLMediaElement.HAVE_CURRENT_DATA);
    this.events.emit("playStop");
    return this.context.suspend();
  }

  private watchVideos(): void {
    const create = document.createElement.bind(document);
    vi.spyOn(document, "createElement").mockImplementation((name: string) => {
      const element = create(name);
      if (element instanceof HTMLVideoElement) this.videos.push(element);
      return element;
    });
  }

  private async destroy(): Promise<void> {
    vi.restoreAllMocks();
    this.video.destroy();
    this.audio.destroy();
    this.pool.destroy();
    this.engine.destroy();
    await this.context.close();
  }
}

/** A clip of the test film, or of another medium. */
export function clip(startTime: number, endTime: number, address = mediaAddress("film.mp4")) {
  return {
    mediaStreamUrl: address,
    duration: 10,
    clipRange: { startTime, endTime },
    width: 640,
    height: 360,
  };
}

/** A draft with these clips one after the other on the main track. */
export function draftOf(...clips: ReturnType<typeof clip>[]): EditSceneVideoProjectBuilder {
  const builder = new EditSceneVideoProjectBuilder();
  for (const info of clips) builder.addMainTrackAsset(info);
  return builder;
}

/** The second of the test film that a picture shows. */
export function secondOf({ image }: DecodedImageUnit): number {
  if (!image.bitmap) throw new Error("No bitmap");
  const context = new OffscreenCanvas(1, 1).getContext("2d");
  context?.drawImage(image.bitmap, 40, 40, 1, 1, 0, 0, 1, 1);
  const [red = 0, green = 0, blue = 0] = context?.getImageData(0, 0, 1, 1).data ?? [];
  return secondOfColour(red, green, blue);
}
