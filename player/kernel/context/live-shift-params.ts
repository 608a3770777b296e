/** How requests name the wanted time of a live stream that is watched behind its edge. */
export interface LiveShiftParams {
  /** By time, or by the number of a fragment. */
  paramName: "offset" | "seqId";
  time: number;
  seqId?: number;
}
