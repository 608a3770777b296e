import type { LogSink } from "#logging";
import type { KernelSource } from "#player/kernel";
import type { PlayerSettings } from "../attributes.ts";
import type { PluginOptions } from "../plugin/registry.ts";

/** What a player is made with. It keeps the record, and with it the attributes that are only kept. */
export interface WebPlayerOptions extends Partial<PlayerSettings> {
  /** By plugin label. */
  plugins?: PluginOptions;
  /** Takes the lines of the player's log. */
  logger?: LogSink;
}

export type BizData = Record<string, unknown>;

export interface LiveTime {
  start: number;
  end: number;
}

export type Preload = "" | "none" | "metadata" | "auto";

/** For the control bar, which shows itself unless this is false. */
export type Controls = boolean | "default";

/** What the kernel plays, or a live feed: a record with the addresses of one live stream. */
export type PlayerSource = KernelSource;
