import type { VideoSample } from "../../records/samples.ts";
import type { Slice } from "./slice.ts";

/** Milliseconds from decoding to display. Damage may put a picture days away. */
const MAX_DELAY = 60_000;

/**
 * Times the pictures of a stream that has no times, in milliseconds: they are decoded at an even
 * rate, and shown by their order counts. Only a group of pictures tells by how much these grow from
 * one to the next, so its times are settled before it is put out.
 */
export class PictureTimes {
  /** When the next picture is decoded. */
  next = 0;
  /** When the last one is shown. */
  largestPts = 0;
  private groupStart = 0;
  private step = 1;
  private unsettled: { picture: VideoSample; slice: Slice }[] = [];

  /** `duration` is that of a picture. */
  constructor(public duration: number) {}

  /** The stream begins anew. */
  reset(): void {
    this.unsettled = [];
    this.next = 0;
    this.groupStart = 0;
  }

  /** All pictures that come now are shown behind those that came. */
  startGroup(): void {
    this.settle();
    this.groupStart = this.next;
  }

  /** Places a picture behind the last one that is decoded. */
  add(picture: VideoSample, slice: Slice): void {
    // Whole units: the distances of rounded times add up, rounded distances do not.
    picture.dts = Math.round(this.next);
    picture.originDTS = picture.dts;
    picture.duration = this.duration;
    this.next += this.duration;
    this.show(picture, slice);
    this.unsettled.push({ picture, slice });
  }

  /** Call before the pictures are put out. */
  settle(): void {
    const { unsettled } = this;
    this.step = findStep(unsettled.map(({ slice }) => slice.orderCount)) ?? this.step;
    for (const { picture, slice } of unsettled) {
      this.show(picture, slice);
      this.largestPts = Math.max(this.largestPts, picture.pts);
    }
    this.unsettled = [];
  }

  private show(picture: VideoSample, { orderCount, maxReordering }: Slice): void {
    const { dts, duration = 0 } = picture;
    const place = Math.round(orderCount / this.step) + maxReordering;
    const pts = this.groupStart + place * duration;
    // The first picture has nothing to wait for.
    picture.pts = dts === 0 ? 0 : Math.round(Math.min(pts, dts + MAX_DELAY));
    picture.originPTS = picture.pts;
    picture.cts = picture.pts - dts;
  }
}

/** The distance that most neighbours have; damage and lost pictures leave others. */
function findStep(counts: readonly number[]): number | undefined {
  const sorted = counts.toSorted((a, b) => a - b);
  const distances = new Map<number, number>();
  for (let i = 1; i < sorted.length; i++) {
    const distance = sorted[i] - sorted[i - 1];
    if (distance > 0) distances.set(distance, (distances.get(distance) ?? 0) + 1);
  }
  const highest = Math.max(...distances.values());
  const mostFrequent = [...distances.keys()].filter((step) => distances.get(step) === highest);
  return mostFrequent.length > 0 ? Math.min(...mostFrequent) : undefined;
}
