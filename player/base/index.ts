/** What all parts of the player stand on: its vocabulary, byte helpers, emitter and clocks. */

export * from "./aspect-ratio.ts";
export * from "./bits.ts";
export * from "./bytes.ts";
export * from "./chunk-queue.ts";
export * from "./codec-family.ts";
export * from "./color.ts";
export * from "./constants.ts";
export * from "./destroyable.ts";
export * from "./emitter.ts";
export * from "./enums.ts";
export * from "./errors.ts";
export * from "./events.ts";
export * from "./host-of.ts";
export * from "./is-record.ts";
export * from "./nal.ts";
export * from "./page-hidden.ts";
export * from "./pixel-format.ts";
export * from "./player-settings.ts";
export * from "./search.ts";
export * from "./timescale.ts";
export * from "./typed-emitter.ts";
export * from "./user-agent.ts";
export * from "./worker-clock.ts";
