/**
 * When the samples of a track are decoded. Most last equally long, so that a few runs tell the times
 * of a whole film.
 */
export class DecodeTimes {
  private length = 0;
  /** Of each run: its first sample, when that is decoded, and how long each sample lasts. */
  private readonly firsts: number[] = [];
  private readonly starts: number[] = [];
  private readonly durations: number[] = [];
  /** The run that was asked for last: the next question is mostly about the same one. */
  private recent = 0;

  push(time: number, duration: number, count = 1): void {
    if (count === 0) return;
    const last = this.firsts.length - 1;
    const isRegular =
      last >= 0 &&
      duration === this.durations[last] &&
      time === this.starts[last] + (this.length - this.firsts[last]) * duration;
    if (!isRegular) {
      this.firsts.push(this.length);
      this.starts.push(time);
      this.durations.push(duration);
    }
    this.length += count;
  }

  at(index: number): number {
    const run = this.find(index);
    return this.starts[run] + (index - this.firsts[run]) * this.durations[run];
  }

  /** Of all samples. */
  list(): Float64Array {
    const times = new Float64Array(this.length);
    for (let run = 0; run < this.firsts.length; run++) {
      const end = this.firsts[run + 1] ?? this.length;
      const duration = this.durations[run];
      let time = this.starts[run];
      for (let i = this.firsts[run]; i < end; i++, time += duration) times[i] = time;
    }
    return times;
  }

  durationAt(index: number): number {
    return this.durations[this.find(index)];
  }

  shift(offset: number): void {
    for (let run = 0; run < this.starts.length; run++) this.starts[run] += offset;
  }

  /** Drops all samples from an index on. */
  truncate(length: number): void {
    if (length >= this.length) return;
    const kept = length === 0 ? 0 : this.find(length - 1) + 1;
    for (const column of [this.firsts, this.starts, this.durations]) column.length = kept;
    this.length = length;
    this.recent = 0;
  }

  private find(index: number): number {
    const { firsts, recent } = this;
    if (index >= firsts[recent] && !(index >= firsts[recent + 1])) return recent;
    let low = 0;
    let high = firsts.length - 1;
    while (low < high) {
      const middle = (low + high + 1) >>> 1;
      if (firsts[middle] <= index) low = middle;
      else high = middle - 1;
    }
    this.recent = low;
    return low;
  }
}
