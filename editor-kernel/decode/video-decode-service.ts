import type { DecodeProjects } from "#editor-kernel/contract";
import type { SingleDecodeTimelineWrapper } from "../engine/timelines.ts";
import type { DecodedImageUnit } from "./video/decoded-image.ts";

/** Supplies the pictures of every visible clip. It also follows the playing events of its player. */
export interface VideoDecodeService {
  loadDecodeProjects(projects: DecodeProjects): void;
  loadDecodeTimelines(timelines: SingleDecodeTimelineWrapper[]): void;
  seek(seconds: number): void;
  /** Fails with a "tvd" time-out when a picture isn't there within `timeout` seconds. */
  fetchDecodedImageUnits(seconds: number, timeout: number): Promise<DecodedImageUnit[]>;
  destroy(): void;
}
