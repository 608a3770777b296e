/** Which access units a decoder that has fallen behind can do without. */

import { VideoDropFramePolicy } from "#player/base";
import { HevcNalType, type VideoSample } from "#player/pipeline";
import type { DecCacheItem, VideoDecCache } from "./video-dec-cache.ts";

/** That many access units behind playback are still made up for. */
const MAX_LAG = 5;

/** The access units that a decoder has left out, until it has passed them or begins anew. */
export class DroppedUnits {
  /** Since the decoder was created. */
  count = 0;
  /** Up to there pictures are missing, which only a restart brings back. In ms. */
  private end = -1;
  private readonly ids = new Set<number>();

  add(items: readonly DecCacheItem[], frameDuration: number): void {
    for (const { id, pts } of items) {
      this.ids.add(id);
      this.end = Math.max(this.end, pts + frameDuration);
    }
    this.count += items.length;
  }

  has(id: number): boolean {
    return this.ids.has(id);
  }

  /** Whether that one is left out. The decoder has come to it, so earlier ones matter no more. */
  pass(id: number): boolean {
    for (const dropped of this.ids) if (dropped < id) this.ids.delete(dropped);
    return this.ids.delete(id);
  }

  reaches(time: number): boolean {
    return time <= this.end;
  }

  forget(): void {
    this.ids.clear();
    this.end = -1;
  }
}

/** Tells an access unit that no other picture refers to. */
export type DroppableRule = (sample: VideoSample) => boolean;

const unreferencedHevc: readonly number[] = [
  HevcNalType.HEVC_NAL_TRAIL_N,
  HevcNalType.HEVC_NAL_TSA_N,
  HevcNalType.HEVC_NAL_STSA_N,
  HevcNalType.HEVC_NAL_RADL_N,
  HevcNalType.HEVC_NAL_RASL_N,
];

export const isHevcDroppable: DroppableRule = ({ units }) =>
  units.every(({ type }) => unreferencedHevc.includes(type));

const VVC_NO_TYPE = 255;

export const isVvcDroppable: DroppableRule = ({ units }) =>
  units.every(({ type, temporalId = 0 }) => temporalId !== 0 && type !== VVC_NO_TYPE);

/**
 * The item that belongs to `time`, when the decoder is too far away from it to get there in time. Past the
 * end of a film that is all there, that is the last one.
 */
export function findLateTarget(
  { data, idx }: VideoDecCache,
  time: number,
  hasAllData: boolean,
): DecCacheItem | undefined {
  let target = idx;
  while (target < data.length && data[target].dts < time) target++;
  if (target - idx <= MAX_LAG) return undefined;
  return data[target] ?? (hasAllData ? data.at(-1) : undefined);
}

/**
 * What lies between the decoder and its target and can go: all older groups of pictures, and in the
 * target's own group what nothing refers to.
 */
export function findDropped(
  { data, idx }: VideoDecCache,
  time: number,
  { gopId, dts }: DecCacheItem,
  policy: VideoDropFramePolicy,
  isDroppable: DroppableRule,
): DecCacheItem[] {
  const dropped: DecCacheItem[] = [];
  for (const item of data.slice(idx)) {
    const isOlder = item.gopId < gopId;
    const isPast = item.gopId > gopId || item.dts >= Math.min(time, dts);
    if (!isOlder && (isPast || policy === VideoDropFramePolicy.MIN)) break;
    if (isOlder || isDroppable(item.data)) dropped.push(item);
  }
  return dropped;
}
