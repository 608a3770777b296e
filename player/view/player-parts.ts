import type { Logger } from "#logging";
import type { PlayerEmitter, PlayerError } from "./base/events.ts";
import type { Controls, Preload, WebPlayerOptions } from "./base/options.ts";
import type { Playback } from "./engine/playback.ts";
import type { Layers } from "./layers.ts";

/** What attributes need of the player itself. */
export interface AttributeOwner extends PlayerEmitter {
  readonly logger: Logger;
  /** Attributes that are only kept are kept here. */
  readonly options: WebPlayerOptions;
  applyObjectFit(): void;
}

/** What a player is made of, behind its attributes. */
export class PlayerParts {
  /** Neither is there when the container wasn't found. */
  layers: Layers | undefined;
  playback: Playback | undefined;
  /** The last one, until another source comes. */
  error: PlayerError | undefined;

  // Not of the element: the engine starts it, others draw its poster and its controls.
  autoplay = false;
  preload: Preload = "none";
  poster = "";
  controls: Controls = "default";

  constructor(readonly player: AttributeOwner) {}

  get video() {
    return this.layers?.video;
  }

  get kernel() {
    return this.playback?.kernel;
  }

  /** A host app's own player, while it plays. */
  get host() {
    return this.playback?.host;
  }

  /** What plays. */
  get media() {
    return this.host ?? this.video;
  }

  /** What takes settings: the element also keeps those of a host app's player. */
  get players() {
    return [this.host, this.video].filter((player) => player !== undefined);
  }
}
