import {
  type Destroyable,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  raiseError,
  type StreamType,
} from "#player/base";
import type { KernelContext } from "../context/kernel-context.ts";
import type { Fragment } from "../source/fragment.ts";
import { HttpLoader } from "./http-loader.ts";
import type { LoaderConfig, LoaderStats, ResponseBody } from "./request.ts";

const TAG = "KeyLoader";

type Parts = Pick<KernelContext, "config" | "evt" | "logger" | "stat" | "timer">;

/** Fetches the keys of encrypted fragments. Most fragments share one, so the last is kept. */
export class KeyLoader implements Destroyable {
  private readonly running = new Map<StreamType | undefined, HttpLoader>();
  private lastUrl: string | undefined;
  private lastKey: Uint8Array<ArrayBuffer> | undefined;

  constructor(
    private readonly context: Parts,
    private readonly settings: LoaderConfig,
  ) {}

  /** "hlsKeyLoaded" says that the fragment has its key. */
  load(frag: Fragment): void {
    const { config, evt, logger, stat, timer } = this.context;
    const { decryptdata, type } = frag;
    const url = decryptdata?.uri;
    if (!url || (url === this.lastUrl && this.lastKey)) {
      if (!this.lastKey || !decryptdata) return;
      decryptdata.key = this.lastKey;
      evt.emit(KEvents.HLS_KEY_LOADED, { frag });
      return;
    }
    const before = this.running.get(type);
    if (before) {
      logger.w(TAG, `abort previous key loader for type:${type}`);
      before.abort();
    }
    const loader = new HttpLoader(logger, timer);
    this.running.set(type, loader);
    this.lastUrl = url;
    this.lastKey = undefined;
    loader.load(
      {
        url,
        frag,
        responseType: "arraybuffer",
        credentials: config.credentials,
        headers: config.headers,
        preferNative: stat.preferNativeLoader,
      },
      {
        onEnd: (_, data, stats) => this.onEnd(frag, data, stats),
        onError: (_, stats) => {
          if (!stats.fatal) return;
          this.running.delete(type);
          this.raise(frag, stats, stats.errMessage);
        },
      },
      this.settings,
    );
  }

  /** Nobody waits for a key any more. The last one is kept. */
  stop(): void {
    for (const loader of this.running.values()) loader.destroy();
    this.running.clear();
  }

  destroy(): void {
    this.stop();
  }

  private onEnd(frag: Fragment, data: ResponseBody, stats: LoaderStats): void {
    const { decryptdata, type } = frag;
    this.running.delete(type);
    if (!decryptdata) this.raise(frag, stats, "frag decrypt data empty");
    else if (!(data instanceof ArrayBuffer)) this.raise(frag, stats, "key empty");
    else {
      this.lastKey = new Uint8Array(data);
      decryptdata.key = this.lastKey;
      this.context.evt.emit(KEvents.HLS_KEY_LOADED, { frag });
    }
  }

  private raise({ type: stream }: Fragment, { code: statusCode }: LoaderStats, reason: string) {
    raiseError(this.context.evt, ErrorTypes.NETWORK_ERROR, ErrorDetails.KEY_LOAD_ERROR, reason, {
      statusCode,
      stream,
    });
  }
}
