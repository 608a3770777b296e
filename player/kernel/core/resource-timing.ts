/**
 * Download reports take the times of a request from the browser's list, which holds 250 entries and
 * no more. A playlist has more fragments than that.
 */

const clearWhenFull = () => performance.clearResourceTimings();

/** From now on the list is emptied whenever it is full. */
export function enlargeResourceTimingBuffer(size: number): void {
  performance.setResourceTimingBufferSize?.(size);
  // The same function: it is added once, however many kernels ask.
  performance.addEventListener?.("resourcetimingbufferfull", clearWhenFull);
}

export function releaseResourceTimingBuffer(): void {
  performance.removeEventListener?.("resourcetimingbufferfull", clearWhenFull);
}
