import type { TextToVideoRequest } from "#app/contract";
import { callService } from "./call.ts";

/** The campaign pages make videos of a text. */
export const getText2VideoExamples = () => callService("getText2VideoExamples", {});
export const submitText2VideoTask = (task: TextToVideoRequest) =>
  callService("submitText2VideoTask", { sent: task });
export const queryOmniTaskStatus = (task: { task_id: string; task_type: "omni_video" }) =>
  callService("queryOmniTaskStatus", {
    path: { taskId: task.task_id },
    sent: { task_type: task.task_type },
  });
