/** What pages ask of the web service. Signing in and uploads have their own files here. */
export { submitWaitlistQuery, updateUserPreferences } from "./accounts.ts";
export * from "./ai-tools.ts";
export * from "./assets.ts";
export * from "./campaigns.ts";
export * from "./captions.ts";
export { downloadFile } from "./download.ts";
export {
  getErrorInfoWithCode,
  getErrorInfoWithError,
  getErrorMsgFromServer,
} from "./error-texts.ts";
export { exportProjectSSE } from "./export-stream.ts";
export * from "./long-to-short.ts";
export * from "./materials.ts";
export {
  createProjectByKey,
  deleteProject,
  exportSubtitleFile,
  getProject,
  getProjectEdit,
  saveProject,
} from "./projects.ts";
export { isServiceError } from "./refusal.ts";
export * from "./scripts.ts";
export { projectUploadComplete, uploadMaterialComplete, urlVideoUpload } from "./uploads.ts";
export { useErrorToast } from "./use-error-toast.ts";
