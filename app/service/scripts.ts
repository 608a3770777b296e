import type { ScriptRequest, ScriptToVideoRequest } from "#app/contract";
import { callService } from "./call.ts";

export const getScriptConfigExample = () => callService("getScriptConfigExample", {});
export const getTargetAudience = (brief: { subject: string; details: string }) =>
  callService("getTargetAudience", { sent: brief });

interface OwnStyle {
  title: string;
  custom_content: string;
}
export const getScriptStyleList = () => callService("getScriptStyleList", {});
export const addScriptStyle = (style: OwnStyle) => callService("addScriptStyle", { sent: style });
export const updateScriptStyle = ({ id, ...style }: OwnStyle & { id: string }) =>
  callService("updateScriptStyle", { path: { id }, sent: style });
export const deleteScriptStyle = ({ id }: { id: string }) =>
  callService("deleteScriptStyle", { path: { id } });

export const generateScript = (request: ScriptRequest) =>
  callService("generateScript", { sent: request });
export const submitScriptToVideo = (request: ScriptToVideoRequest) =>
  callService("submitScriptToVideo", { sent: request });
export const getJobStatus = (jobId: string) => callService("getJobStatus", { path: { jobId } });
