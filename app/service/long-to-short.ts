import type { LongToShortRequest } from "#app/contract";
import { callService } from "./call.ts";

export const getLongToShortResources = () => callService("getLongToShortResources", {});
export const submitLongToShort = (request: LongToShortRequest) =>
  callService("submitLongToShort", { sent: request });
export const getLongToShortStatus = (jobId: string) =>
  callService("getLongToShortStatus", { path: { jobId } });
