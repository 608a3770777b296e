/*
 * Picks the build of a decoder library that suits the browser, takes its parts from the cache
 * where it can, and fetches the rest. One `DecLib` object runs through the whole of `load`: the
 * cache and the download callbacks fill in its `data`, and after each download the same check
 * decides whether the library is whole and can be announced. Downloads run side by side, so the
 * parts may arrive in any order. A fatal failure of one part ends the others.
 */
import {
  type Destroyable,
  ErrorDetails,
  ErrorTypes,
  KEvents,
  raiseError,
  type WasmDecoder,
} from "#player/base";
import type { DecLib, DecLibPart, DecLibUrls, LibraryCache } from "../contracts.ts";
import type { DecodeContext, FileLoader } from "../decode-context.ts";
import { getDecLibURL } from "./addresses.ts";
import { DecLibCache } from "./dec-lib-cache.ts";

const TAG = "dec-lib-loader";

/** Brings the library of a decoder: out of a cache, or over the network. */
export class DecLibLoader implements Destroyable {
  private readonly cache: DecLibCache;
  /**
   * At most one download for each part: `fetch` destroys the former loader of the same name before
   * it puts a new one in its place.
   */
  private readonly loaders = new Map<keyof DecLib, FileLoader>();

  constructor(private readonly context: DecodeContext) {
    this.cache = new DecLibCache(context.logger);
  }

  /** Ends in `DEC_LIB_LOADED`, or in an error. */
  load(ignoreCache: boolean, kind: WasmDecoder, simd: boolean, threads: boolean): void {
    const { config, logger } = this.context;
    logger.i(TAG, "load", kind, { ignoreCache, simd, threads });
    const startTime = performance.now();
    const configured = config.videoDecUrls?.[kind];
    const lib = chooseBuild(configured ?? getDecLibURL(kind), simd, threads);
    // Configured addresses skip the lookup, as `ignoreCache` does, and `hitCache` is then "none".
    const usesCache = !ignoreCache && !configured;
    const hitCache = usesCache ? this.cache.loadFromCache(kind, lib) : "none";
    logger.i(TAG, "cache: ", hitCache, lib.wasm.url);

    const { js, wasm, jsw } = lib;
    /** Answers whether the library is whole. */
    const finish = (outcome: LibraryCache) => {
      // A build without threads is whole with two parts, one with a worker script needs three.
      const parts = [js, wasm, ...(jsw ? [jsw] : [])];
      if (parts.some(({ data }) => data === undefined)) return false;
      if (outcome !== "mem") this.cache.saveToCache(kind, lib, outcome === "none");
      logger.i(TAG, "dec lib loaded");
      const duration = performance.now() - startTime;
      this.context.evt.emit(KEvents.DEC_LIB_LOADED, { lib, hitCache: outcome, duration });
      return true;
    };
    // A full cache hit ends here, with the event emitted before `load` returns. Otherwise just the
    // parts without data are fetched.
    if (finish(hitCache)) return;
    const fetchText = (name: "js" | "jsw", part: DecLibPart<string>) => {
      if (part.data !== undefined) return;
      this.fetch(name, part.url, "text", 0, (data) => {
        if (typeof data !== "string") return;
        part.data = data;
        // If the script arrives before the wasm file, this call finds `wasm.data` undefined and
        // does nothing; the part that arrives last completes the library.
        finish("none");
      });
    };
    fetchText("js", js);
    if (!wasm.data)
      this.fetch("wasm", wasm.url, "arraybuffer", config.decLibLoadingRetryDelay, (data) => {
        if (!(data instanceof ArrayBuffer)) return;
        // A view on the downloaded buffer, without a copy.
        wasm.data = new Uint8Array(data);
        finish("none");
      });
    if (jsw) fetchText("jsw", jsw);
  }

  destroy(): void {
    for (const loader of this.loaders.values()) loader.destroy();
    this.loaders.clear();
  }

  private fetch(
    name: keyof DecLib,
    url: string,
    responseType: "arraybuffer" | "text",
    retryDelay: number,
    onEnd: (data: ArrayBuffer | string | undefined) => void,
  ): void {
    const { config, evt, stat } = this.context;
    this.loaders.get(name)?.destroy();
    const loader = this.context.createFileLoader();
    this.loaders.set(name, loader);
    loader.load(
      { url, responseType, progress: false, preferNative: stat.preferNativeLoader },
      {
        onEnd: (_request, data) => onEnd(data),
        onError: (_request, { fatal, code, errMessage }) => {
          // An error that isn't fatal leaves this download and the others running.
          if (!fatal) return;
          this.destroy();
          raiseError(evt, ErrorTypes.NETWORK_ERROR, ErrorDetails.DEC_LIB_LOAD_ERROR, errMessage, {
            statusCode: code,
            url,
          });
        },
      },
      {
        connectionTimeout: config.decLibConnectionTimeout,
        transmissionTimeout: 0,
        maxRetry: config.decLibLoadingMaxRetry,
        retryDelay,
      },
    );
  }
}

/** The best build that the browser can run and that the addresses have. */
function chooseBuild(urls: DecLibUrls, simd: boolean, threads: boolean): DecLib {
  const { lib, libS, libT, libST, js, jsT, jsST, jsW, digests } = urls;
  // Optional keys are left out when they have no value, and `load` takes a missing `jsw` to mean
  // that no worker script is needed.
  const build = (module: string, glue: string, worker?: string): DecLib => ({
    js: { url: glue },
    wasm: { url: module },
    ...(worker && { jsw: { url: worker } }),
    ...(digests && { digests }),
  });
  // Threads count for more than SIMD: with both wanted but no `libST`, the choice falls on `libT`
  // before `libS`.
  if (threads && jsW && simd && libST && jsST) return build(libST, jsST, jsW);
  if (threads && jsW && libT && jsT) return build(libT, jsT, jsW);
  // Whoever asks for threads of a set that knows none gets the plain build.
  const lacksThreads = threads && !jsW;
  // With `jsW` present but no threaded build that fits, `libS` can still be chosen.
  return simd && libS && !lacksThreads ? build(libS, js) : build(lib, js);
}
