import type { Logger } from "#logging";
import { AbstractDestroyable, isPageHidden } from "#player/base";
import { WorkerTick } from "./worker-tick.ts";

const TAG = "main-timer";

/** What drives an entry: the page's own timers, or the ticks of a worker. */
type TimerBackend = "system" | "worker";

interface TimerEntry {
  id: number;
  type: "interval" | "timeout";
  ms: number;
  /** When it was made; for an interval on ticks, when it should have fired last. */
  time: number;
  backend: TimerBackend;
  pageTimer?: ReturnType<typeof setTimeout>;
  call(): void;
}

/**
 * Every delay and every period of one kernel. Browsers slow down the timers of hidden pages, so there
 * the entries run on the ticks of a worker; callers never see the difference.
 */
export class KernelTimer extends AbstractDestroyable {
  private lastId = 0;
  /** Newest first. */
  private entries: TimerEntry[] = [];
  private ticks: WorkerTick | undefined;
  private forced: TimerBackend | undefined;
  private isDestroyed = false;

  constructor(private readonly logger: Logger) {
    super();
    logger.i(TAG, "constructor");
  }

  get backend(): TimerBackend {
    if (this.forced) return this.forced;
    return isPageHidden() && this.canTick() ? "worker" : "system";
  }

  /** Overrides the choice by the page's visibility from now on. */
  set backend(backend: TimerBackend) {
    const activated = this.canTick();
    this.logger.i(TAG, "set backend: ", backend, ", wTick: ", activated);
    if (activated || backend !== "worker") this.forced = backend;
  }

  get timeoutCount(): number {
    return this.entries.filter(({ type }) => type === "timeout").length;
  }

  get intervalCount(): number {
    return this.entries.length - this.timeoutCount;
  }

  addInterval<Args extends unknown[]>(
    callback: (...args: Args) => void,
    ms: number,
    ...args: Args
  ): number {
    return this.add("interval", ms, () => callback(...args));
  }

  removeInterval(id: number | undefined): void {
    this.remove(id);
  }

  addTimeout<Args extends unknown[]>(
    callback: (...args: Args) => void,
    ms: number,
    ...args: Args
  ): number {
    return this.add("timeout", ms, () => callback(...args));
  }

  removeTimeout(id: number | undefined): void {
    this.remove(id);
  }

  nextTick(callback: () => void): void {
    this.addTimeout(callback, 0);
  }

  override destroy(): void {
    this.logger.i(TAG, "destroy.");
    this.isDestroyed = true;
    this.ticks?.destroy();
    for (const { pageTimer } of this.entries) clearTimeout(pageTimer);
    this.entries = [];
    super.destroy();
  }

  /** The worker is made when the page is hidden for the first time: most never are. */
  private canTick(): boolean {
    if (this.isDestroyed) return false;
    this.ticks ??= new WorkerTick(() => this.moveToPageTimers());
    return this.ticks.activated;
  }

  private add(type: TimerEntry["type"], ms: number, call: () => void): number {
    const id = ++this.lastId;
    if (this.isDestroyed) return id;
    const entry: TimerEntry = { id, type, ms, time: performance.now(), backend: "system", call };
    this.entries.unshift(entry);
    if (this.backend === "worker") this.runOnTicks(entry);
    else this.runOnPage(entry, ms);
    return id;
  }

  private remove(id: number | undefined): void {
    const entry = this.entries.find((entry) => entry.id === id);
    if (!entry) return;
    clearTimeout(entry.pageTimer);
    this.entries.splice(this.entries.indexOf(entry), 1);
    this.stopIdleTicks();
  }

  private runOnTicks(entry: TimerEntry): void {
    entry.backend = "worker";
    entry.pageTimer = undefined;
    if (!this.ticks?.running) this.ticks?.start(() => this.onTick());
  }

  private runOnPage(entry: TimerEntry, delay: number): void {
    entry.backend = "system";
    if (entry.type === "timeout") {
      entry.pageTimer = setTimeout(() => this.fireTimeout(entry), delay);
    } else if (delay === entry.ms) {
      entry.pageTimer = setInterval(() => this.onPageInterval(entry), delay);
    } else {
      entry.pageTimer = setTimeout(() => {
        this.runOnPage(entry, entry.ms);
        this.onPageInterval(entry);
      }, delay);
    }
  }

  private onPageInterval(entry: TimerEntry): void {
    if (this.backend === "worker") {
      this.logger.i(TAG, "interval switch to worker tick.");
      clearTimeout(entry.pageTimer);
      entry.time = performance.now();
      this.runOnTicks(entry);
    }
    entry.call();
  }

  private fireTimeout(entry: TimerEntry): void {
    this.entries.splice(this.entries.indexOf(entry), 1);
    entry.call();
  }

  /** Callbacks may add and remove entries: those no longer listed neither fire nor come back. */
  private onTick(): void {
    const isVisible = this.backend === "system";
    const now = performance.now();
    const ticking = this.entries.filter(({ backend }) => backend === "worker");
    const intervals = ticking.filter(({ type }) => type === "interval");
    const timeouts = ticking.filter(({ type }) => type === "timeout").reverse();
    for (const entry of intervals) {
      if (this.entries.includes(entry) && now - entry.time > entry.ms) {
        // One that fell behind catches up tick by tick.
        entry.time += entry.ms;
        entry.call();
      }
      if (isVisible && this.entries.includes(entry)) this.runOnPage(entry, entry.ms);
    }
    for (const entry of timeouts)
      if (this.entries.includes(entry) && now - entry.time > entry.ms) this.fireTimeout(entry);
    this.stopIdleTicks();
  }

  private stopIdleTicks(): void {
    if (this.ticks?.running && !this.entries.some(({ backend }) => backend === "worker"))
      this.ticks.stop();
  }

  private moveToPageTimers(): void {
    this.forced = undefined;
    const now = performance.now();
    for (const entry of this.entries)
      if (entry.backend === "worker")
        this.runOnPage(entry, Math.max(0, entry.ms - (now - entry.time)));
  }
}
