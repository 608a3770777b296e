/*
 * Sends a HEAD request to the hosts of a source that won't load until it is played, so that a
 * connection can be open by then. A check runs once at installation and again whenever the source
 * changes. It asks newAddresses what is worth a request and starts the requests without waiting
 * for them. Along the way it notes its decisions in the logger plugin's summary, if that plugin
 * offers one.
 */
import { maskAddresses } from "#telemetry";
import { sourceOf } from "../../engine/sources.ts";
import { PluginLabel, pluginOf } from "../../plugin/known-plugins.ts";
import { listen } from "../../plugin/listen.ts";
import type { WebPlayer } from "../../web-player.ts";
import { firstAddresses, originOf } from "./origins.ts";

const TIMEOUT_MS = 3000;

/** Connects to the hosts of a film that loads nothing before it is played. */
export class PrefetchPlugin extends pluginOf("PrefetchPlugin") {
  private player: WebPlayer | undefined;
  /** Of plain addresses, which often share a host. */
  private readonly knownOrigins = new Set<string>();

  override afterInstall(player: WebPlayer): void {
    // Comes before note and check, which both do nothing without it.
    this.player = player;
    listen(player, { "attribute:change:src": () => this.check() });
    this.note("prefetch", player.prefetch ? 1 : 0);
    this.check();
  }

  override beforeUninstall(): void {
    // A check that still runs after this finds no player and stops.
    this.player = undefined;
  }

  private check(): void {
    const { player } = this;
    const source = player && sourceOf(player);
    if (!source) return;
    // With autoplay, or any preload but "none", no request is sent. Prefetch has to be exactly
    // true.
    const isWanted = !player.autoplay && player.preload === "none" && player.prefetch === true;
    this.note("prefetch_valid", isWanted ? 1 : 0);
    if (!isWanted) return;
    const addresses = this.newAddresses(source);
    if (addresses.length > 0) this.note("prefetch_start_time", Date.now());
    for (const address of addresses) connect(address);
  }

  /**
   * Plain addresses yield one request per origin for the life of the plugin. Manifests yield one
   * per origin each time they are set, whatever was met before.
   */
  private newAddresses(source: string | object): string[] {
    if (typeof source !== "string") return firstAddresses(source);
    const origin = originOf(source);
    if (!origin || this.knownOrigins.has(origin)) return [];
    // Remembered before the request is made, so a host that fails or times out isn't tried again
    // for a plain address.
    this.knownOrigins.add(origin);
    return [source];
  }

  /** In the summary that the log plugin uploads, where there is one. */
  private note(field: string, value: number): void {
    const logger = this.player?.getPluginInstance(PluginLabel.LOGGER);
    if (logger && "appendSummaryField" in logger && typeof logger.appendSummaryField === "function")
      logger.appendSummaryField(field, value);
  }
}

/** The connection is all that counts, not the answer. */
async function connect(address: string): Promise<void> {
  // Two signals can end the request: this controller once the answer has begun, and the timeout
  // while it hasn't.
  const request = new AbortController();
  try {
    const timeout = AbortSignal.timeout(TIMEOUT_MS);
    await fetch(address, {
      method: "HEAD",
      signal: AbortSignal.any([request.signal, timeout]),
    });
    // fetch resolves as soon as the headers are there, so nothing more is needed from the answer.
    request.abort();
  } catch (error) {
    // Failures end here in a warning. The caller doesn't await the promise, so a rejection would
    // otherwise go unhandled.
    const isLate = error instanceof DOMException && error.name === "TimeoutError";
    console.warn(`${maskAddresses(address)} ${isLate ? "timeout" : "error"}`);
  }
}
