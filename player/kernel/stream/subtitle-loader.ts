import { KEvents } from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import { DownloadStatus } from "../net/download-report.ts";
import { HttpLoader } from "../net/http-loader.ts";
import type { Surroundings } from "../net/patience.ts";
import { reportDownload } from "../net/report-request.ts";
import type { LoaderContext, LoaderStats, ResponseBody } from "../net/request.ts";
import { hasBackup } from "../net/surroundings.ts";
import type { Fragment } from "../source/fragment.ts";
import type { PlaylistLevel } from "../source/level.ts";
import { FragmentCursor } from "./fragment-cursor.ts";
import type { TrackStream } from "./track-stream.ts";

type Parts = Pick<
  KernelContext,
  "config" | "currentTime" | "evt" | "lctx" | "logger" | "stat" | "timer"
>;

/** Loads the subtitles of the track that is shown, piece by piece. A piece that fails is left out. */
export class SubtitleLoader implements TrackStream {
  private readonly cursor = new FragmentCursor();
  private isEnabled = true;
  /** Nobody would see what comes. */
  private isHidden: boolean;
  private running: { loader: HttpLoader; frag: Fragment } | undefined;
  /** Tracks of one piece that need not be loaded again. */
  private readonly complete = new Set<number>();

  constructor(private readonly context: Parts) {
    const { lctx } = context;
    const index = lctx.subtitleTracks.findLastIndex((track) => track.default);
    this.isHidden = index < 0;
    lctx.subtitleIdx = index;
  }

  get level(): PlaylistLevel | undefined {
    return this.context.lctx.subtitle;
  }

  get index(): number {
    return this.context.lctx.subtitleIdx;
  }

  get lastLoadedFrag(): Fragment | undefined {
    return this.level && this.cursor.frontier(this.level, this.running !== undefined);
  }

  levelUpdated(load = true): void {
    if (this.level?.hasFrag) this.cursor.follow(this.level);
    if (load) this.loadNext();
  }

  seek(sec: number): number {
    const { cursor, level, running } = this;
    if (this.isHidden || this.complete.has(this.index)) return sec;
    this.isEnabled = true;
    if (!level?.hasFrag) return sec;
    const before = cursor.position;
    cursor.seek(level, sec);
    const wanted = level.fragments[cursor.position];
    if (running && running.frag.sn === wanted?.sn && running.frag.level === wanted.level) {
      cursor.position = before;
      return sec;
    }
    this.stop();
    this.loadNext();
    return sec;
  }

  setDownloadEnabled(enabled: boolean): void {
    const isStarting = enabled && !this.isEnabled;
    this.isEnabled = enabled;
    if (isStarting) this.loadNext();
  }

  /** -1 hides the subtitles. */
  setIndex(index: number): void {
    const { level: before } = this;
    this.stop();
    this.isHidden = index < 0;
    this.context.lctx.subtitleIdx = index;
    // Nobody follows a live list any more: it is laid beside the pictures anew when it comes back.
    if (before?.live && before !== this.level) before.fragments = [];
  }

  /** Moves all tracks with the pictures to another host; answers whether the present one has to be read there. */
  nextBackup(status?: number): boolean {
    const { lctx, stat } = this.context;
    const isMoved = hasBackup(this.level);
    if (isMoved) this.stop();
    for (const track of lctx.subtitleTracks.filter(hasBackup))
      track.leaveAddress(status, stat.knownHosts);
    return isMoved;
  }

  destroy(): void {
    this.stop();
  }

  private stop(): void {
    this.running?.loader.destroy();
    this.running = undefined;
  }

  private loadNext(): void {
    const { context, cursor, level } = this;
    const { config, logger, stat, timer } = context;
    if (level) cursor.passGap(level);
    const frag = level?.fragments[cursor.position];
    if (this.isHidden || !this.isEnabled || this.running || !frag) return;
    if (typeof frag.sn !== "number") return;
    cursor.position++;
    const { byteRangeStartOffset: rangeStart, byteRangeEndOffset: rangeEnd } = frag;
    const loader = new HttpLoader(logger, timer);
    this.running = { loader, frag };
    loader.load(
      {
        url: frag.url,
        responseType: "arraybuffer",
        frag,
        type: "frag",
        progress: false,
        credentials: config.credentials,
        preferNative: stat.preferNativeLoader,
        ...(rangeEnd && { rangeStart, rangeEnd }),
      },
      {
        onEnd: (request, data, stats) => this.onEnd(frag, request, data, stats),
        onError: (request, stats) => {
          reportDownload(context, DownloadStatus.FAIL, request, stats);
          if (!stats.fatal) return;
          this.stop();
          this.loadNext();
        },
      },
      {
        connectionTimeout: config.connectionTimeout,
        maxRetry: config.maxRetry,
        transmissionTimeout: config.transmissionTimeout,
        retryDelay: config.retryDelay,
        patience: this.patienceFor(frag),
      },
    );
  }

  /** Without a network a piece is waited for until its time has long passed. */
  private patienceFor({ end }: Fragment): Surroundings | undefined {
    const { context } = this;
    if (context.config.maxRetry === 0) return undefined;
    return {
      isLive: false,
      refusedAtSec: 0,
      knownHosts: context.stat.knownHosts,
      get spareSec() {
        return Math.max(0, end - context.currentTime);
      },
      // The host is there, but not this piece: the next one is.
      detourAfter: (status) => (status > 0 ? 0 : Number.POSITIVE_INFINITY),
    };
  }

  private onEnd(
    frag: Fragment,
    request: LoaderContext,
    data: ResponseBody,
    stats: LoaderStats,
  ): void {
    const { context, level } = this;
    this.stop();
    reportDownload(context, DownloadStatus.SUCCESS, request, stats, {
      qualityType: level?.qualityType,
    });
    if (data instanceof ArrayBuffer) {
      if (level?.fragments.length === 1 && !level.live) this.complete.add(this.index);
      const { cc, start } = frag;
      context.evt.emit(KEvents.SUBTITLE_LOADED, { data: new Uint8Array(data), cc, start });
    }
    this.loadNext();
  }
}
