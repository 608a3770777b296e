import type { Logger } from "#logging";
import { AbstractDestroyable, playerSettings, TrackType } from "#player/base";
import type { ParsingDataPayload, SamplePrivNal } from "#player/pipeline";
import { HttpLoader } from "../net/http-loader.ts";
import type { KernelTimer } from "./kernel-timer.ts";

const TAG = "live-time";
const SYNC_PERIOD_MS = 30 * 60 * 1000;
const CONNECTION_TIMEOUT_MS = 5000;

interface Clock {
  /** The page's clock and the service's, in ms, when the last answer came; 0 before the first. */
  local: number;
  server: number;
  syncState: "suspend" | "loading";
  /** On the page's clock. */
  lastStart: number;
  request?: HttpLoader;
}

/** One clock for the page: all its kernels ask the same service. */
const clock: Clock = { local: 0, server: 0, syncState: "suspend", lastStart: 0 };

/** Where the last segment of a track begins: in the element's time and in the stream's, in seconds. */
interface TrackReference {
  dts: number;
  originDTS: number;
  /** When it was read, in seconds of the worker's clock. */
  parseTime?: number;
}

/** The clock of the streaming service, and how far playback lags behind it. */
export class LiveTime extends AbstractDestroyable {
  /** The page's clock when the mux worker was made; 0 while the pipeline runs on the page. */
  workerTimeOffset = 0;
  /** When the stream's time stamp `originDTS` was captured, in seconds since 1970. */
  private readonly captured = { abst: 0, originDTS: 0 };
  private readonly tracks: { [Type in TrackType]?: TrackReference } = {};

  constructor(
    private readonly logger: Logger,
    private readonly timer: KernelTimer,
  ) {
    super();
    logger.i(TAG, "constructor");
  }

  get time(): { local: number; server: number } {
    return { local: clock.local, server: clock.server };
  }

  /** It never becomes "suspend" again. */
  get syncState(): "suspend" | "loading" {
    return clock.syncState;
  }

  /** ms since 1970; null until the clock is synchronised. */
  get serverNowMs(): number | null {
    return this.serverMs(performance.now());
  }

  /** The same, or else the computer's own clock. */
  get now(): number {
    return this.serverNowMs ?? Date.now();
  }

  /** From the page's clock to the service's. */
  serverMs(pageMs: number): number | null {
    return clock.server === 0 ? null : pageMs - clock.local + clock.server;
  }

  /** Asks for the time, unless that was done lately. */
  ntpSync(preferNative: boolean | undefined): void {
    const url = playerSettings.clockSyncUrl;
    if (!url) return;
    this.logger.i(TAG, "sync. state:", clock.syncState);
    const now = performance.now();
    if (clock.syncState !== "suspend" && now - clock.lastStart <= SYNC_PERIOD_MS) return;
    this.logger.i(TAG, "sync start.");
    clock.lastStart = now;
    clock.syncState = "loading";
    dropRequest();
    clock.request = new HttpLoader(this.logger, this.timer);
    clock.request.load(
      { url, responseType: "text", progress: false, preferNative },
      {
        onEnd: (_context, answer) => {
          dropRequest();
          readAnswer(answer);
        },
        onError: () => {
          this.logger.i(TAG, "ntp sync load error.");
          dropRequest();
        },
      },
      {
        connectionTimeout: CONNECTION_TIMEOUT_MS,
        transmissionTimeout: 0,
        maxRetry: 0,
        retryDelay: 0,
      },
    );
  }

  /** Private units of a live stream tell when their picture was captured. */
  onPrivNal({ info, streamTimestamp }: SamplePrivNal): void {
    for (const { abst } of info) {
      if (typeof abst !== "number") continue;
      this.captured.abst = abst / 1000;
      this.captured.originDTS = streamTimestamp / 1000;
    }
  }

  onParsing({ segments }: Pick<ParsingDataPayload, "segments">): void {
    for (const { type, startDTS, originFirstDTS, firstParseTime } of segments)
      this.tracks[type] = { dts: startDTS, originDTS: originFirstDTS, parseTime: firstParseTime };
  }

  /** How long ago the picture at `currentTime` was captured, in ms; 0 while that can't be told. */
  getDisplayDelay(currentTime: number): number {
    return this.getDelay(this.tracks[TrackType.VIDEO], currentTime);
  }

  getAudioRenderDelay(currentTime: number): number {
    return this.getDelay(this.tracks[TrackType.AUDIO], currentTime);
  }

  /** How long after its capture the latest picture arrived, in ms. */
  getRecDelay(): number {
    const track = this.tracks[TrackType.VIDEO];
    if (!track?.parseTime || !this.isCaptureKnown) return 0;
    const parsed = this.serverMs(1000 * track.parseTime + this.workerTimeOffset);
    return parsed === null ? 0 : Math.round(parsed - 1000 * this.captureTime(track));
  }

  /** The request may be that of another kernel, which then waits for its next turn. */
  override destroy(): void {
    dropRequest();
    super.destroy();
  }

  private get isCaptureKnown(): boolean {
    return this.captured.abst !== 0 && this.captured.originDTS !== 0;
  }

  /** Of the track's last segment, in seconds since 1970. */
  private captureTime({ originDTS }: TrackReference): number {
    return originDTS - this.captured.originDTS + this.captured.abst;
  }

  private getDelay(track: TrackReference | undefined, currentTime: number): number {
    const now = this.serverNowMs;
    if (now === null || !track || !this.isCaptureKnown) return 0;
    return Math.round(1000 * (track.dts - currentTime - this.captureTime(track)) + now);
  }
}

function dropRequest(): void {
  clock.request?.destroy();
  clock.request = undefined;
}

/** "A,B": seconds since 1970, and the microseconds that the question was under way. */
function readAnswer(answer: unknown): void {
  const [seconds = Number.NaN, micros = Number.NaN] =
    typeof answer === "string" ? answer.split(",").map(Number.parseFloat) : [];
  const server = seconds * 1000 + micros / 1000 / 2;
  if (Number.isFinite(server)) Object.assign(clock, { server, local: performance.now() });
}
