import type { CaptionsTaskRequest } from "#app/contract";
import { callService } from "./call.ts";

export const createAiCaptionsTask = (task: CaptionsTaskRequest) =>
  callService("createAiCaptionsTask", { sent: task });
/** @param id of the captions task or of its project */
export const queryAiCaptionsTaskStatus = (id: string) =>
  callService("queryAiCaptionsTaskStatus", { path: { id } });
