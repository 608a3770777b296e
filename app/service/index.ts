/** What the pages ask of the web service, of object storage and of addresses that it gives out. */
export * from "./accounts.ts";
export * from "./ai-tools.ts";
export * from "./assets.ts";
export { callService } from "./call.ts";
export * from "./campaigns.ts";
export * from "./captions.ts";
export { fetchGet, fetchPatch, fetchPost } from "./client.ts";
export { downloadFile } from "./download.ts";
export * from "./error-texts.ts";
export { exportProjectSSE } from "./export-stream.ts";
export * from "./long-to-short.ts";
export * from "./materials.ts";
export * from "./projects.ts";
export { isServiceError } from "./refusal.ts";
export * from "./scripts.ts";
export * from "./sign-in-states.ts";
export * from "./uploads.ts";
export { useErrorToast } from "./use-error-toast.ts";
