/*
 * Builds one constant table whose rows pair an operation's name with its method, relative path,
 * access and kind of answer. The row helpers of `account` and `anyone` fix the access, the method
 * and the kind, while `takes` and `answers` return empty objects that only carry types for the
 * compiler. The types after the table read these back by an operation's name, so that a caller who
 * names a row has its path values, request and answer checked. Two rows may share a path only if
 * their methods differ, as GET and POST of "wait-list" do; a different name for a path value
 * doesn't tell them apart.
 */
import type * as accounts from "./accounts.ts";
import type * as tools from "./ai-tools.ts";
import type * as assets from "./assets.ts";
import type * as campaigns from "./campaigns.ts";
import type * as captions from "./captions.ts";
import type * as longToShort from "./long-to-short.ts";
import type * as materials from "./materials.ts";
import { account, answers, anyone, type Operation, type PathNames, takes } from "./operation.ts";
import type * as projects from "./projects.ts";
import type * as scripts from "./scripts.ts";
import type * as tasks from "./tasks.ts";
import type * as uploads from "./uploads.ts";

/**
 * Every request that the application makes to its web service. The application's client and the
 * service both work from this table, so they cannot drift apart. The one exception is a field that an
 * answer may leave out: nothing tells when only one side renames it.
 */
export const operations = {
  // Accounts
  login: anyone.post("account/login", takes<accounts.LoginForm, accounts.TokenAnswer>()),
  register: anyone.post("account/register", takes<accounts.PasswordForm>()),
  resetPwd: anyone.post("account/reset-password", takes<accounts.PasswordForm>()),
  mail_validate_code: anyone.post("account/mail-code", takes<accounts.ValidCodeRequest>()),
  loginFederated: anyone.post(
    "account/login-federated",
    takes<accounts.FederatedLogin, accounts.TokenAnswer>(),
  ),
  loginGoogle: anyone.post(
    "account/login-google",
    takes<accounts.GoogleLogin, accounts.TokenAnswer>(),
  ),
  getAccount: account.get("account", answers<accounts.AccountInfo>()),
  updateUserPreferences: account.patch("account/preferences", takes<accounts.UserPreferences>()),
  checkEmailWaitList: anyone.get("wait-list", takes<{ email: string }, accounts.WaitListAnswer>()),
  submitWaitlistQuery: anyone.post("wait-list", takes<accounts.WaitListForm>()),

  // Uploads
  getUploadKeys: account.post(
    "uploads",
    takes<uploads.UploadKeysRequest, uploads.UploadKeysAnswer>(),
  ),
  projectUploadComplete: account.post(
    "uploads/project",
    takes<uploads.UploadedProjectFile, projects.ProjectRecord>(),
  ),
  uploadMaterialComplete: account.post(
    "uploads/material",
    takes<uploads.UploadedMaterial, { url: string }>(),
  ),
  urlVideoUpload: account.post(
    "uploads/link",
    takes<{ session_id: string; url: string }, uploads.LinkVideo>(),
  ),

  // Projects
  getProject: account.get("projects/:projectId", answers<projects.ProjectRecord>()),
  /** Which edit the service has now. */
  getProjectEdit: account.get(
    "projects/:projectId/edit",
    answers<Pick<projects.ProjectRecord, "edit_id">>(),
  ),
  saveProject: account.patch("projects/:projectId", takes<projects.ProjectChanges>()),
  deleteProject: account.post("projects/:projectId/delete"),
  createProjectByKey: account.post(
    "projects",
    takes<{ key: string; title: string }, { project_id: string }>(),
  ),
  exportProjectSSE: account.stream(
    "projects/:projectId/exports",
    takes<projects.ExportParameters, projects.ExportTaskMessage>(),
  ),
  exportSubtitleFile: account.post(
    "projects/:projectId/subtitles",
    takes<projects.SubtitleFileRequest, { subtitle_url?: string }>(),
  ),

  // Captions
  createAiCaptionsTask: account.post(
    "captions",
    takes<captions.CaptionsTaskRequest, tasks.TaskAnswer>(),
  ),
  /** By the id of a captions task or of its project. */
  queryAiCaptionsTaskStatus: account.get(
    "captions/:id",
    answers<tasks.TaskProgress<tasks.JobStatus>>(),
  ),

  // Assets
  projectQueryAll: account.get("assets", takes<assets.AssetQuery, assets.AssetPage>()),
  updateExportedVideos: account.patch("assets/:taskId", takes<{ name: string }>()),
  deleteExportedByTaskId: account.post("assets/:taskId/delete", answers<tasks.TaskAnswer>()),
  /** `key` is the entry's `task_id`. The entry comes along, so that a card can show its result. */
  queryExportedStatusByProjectId: account.get(
    "assets/:key/status",
    answers<tasks.TaskProgress & Partial<assets.AssetRecord>>(),
  ),

  // Materials
  getBGM: account.get("materials/music", takes<materials.MaterialQuery, materials.MusicPage>()),
  searchSoundEffects: account.get(
    "materials/sound-effects",
    takes<materials.MaterialQuery, materials.MaterialPage<materials.SoundItem>>(),
  ),
  searchPhotos: account.get(
    "materials/photos",
    takes<materials.MaterialQuery, materials.MaterialPage<materials.VisualItem>>(),
  ),
  searchVideos: account.get(
    "materials/videos",
    takes<materials.MaterialQuery, materials.MaterialPage<materials.VisualItem>>(),
  ),
  searchEmojis: account.get(
    "materials/emojis",
    takes<materials.MaterialQuery, materials.MaterialPage<materials.VisualItem>>(),
  ),
  /** `path` is the object-storage key of an uploaded picture. */
  getMaterialDetail: account.get(
    "materials/detail",
    takes<{ path: string }, materials.MaterialDetail>(),
  ),
  getFontList: account.get("fonts", answers<materials.FontRecord[]>()),
  getFontStyleList: account.get("font-styles", answers<materials.FontStyleList>()),
  addFontStyle: account.post("font-styles", takes<{ styles: materials.FontStyleRecord[] }>()),
  updateFontStyle: account.patch("font-styles", takes<{ styles: materials.FontStyleRecord[] }>()),
  deleteFontStyle: account.post("font-styles/delete", takes<{ ids: string[] }>()),
  getFlowerList: account.get("text-presets", answers<materials.TextPresetList>()),

  // Scripts
  getScriptConfigExample: account.get(
    "scripts/examples",
    answers<Record<string, scripts.ScriptConfigExample[]>>(),
  ),
  getTargetAudience: account.post(
    "scripts/audiences",
    takes<{ subject: string; details: string }, string[]>(),
  ),
  getScriptStyleList: account.get("scripts/styles", answers<scripts.ScriptStyle[]>()),
  addScriptStyle: account.post(
    "scripts/styles",
    takes<{ title: string; custom_content: string }>(),
  ),
  updateScriptStyle: account.patch(
    "scripts/styles/:id",
    takes<{ title: string; custom_content: string }>(),
  ),
  deleteScriptStyle: account.post("scripts/styles/:id/delete"),
  generateScript: account.post(
    "scripts",
    takes<scripts.ScriptRequest, scripts.GeneratedScript[]>(),
  ),
  submitScriptToVideo: account.post(
    "scripts/jobs",
    takes<scripts.ScriptToVideoRequest, { project_id: string }>(),
  ),
  getJobStatus: account.get("scripts/jobs/:jobId", answers<scripts.ScriptJobProgress>()),

  // Long to short
  getLongToShortResources: account.get(
    "long-to-short/resources",
    answers<longToShort.LongToShortResources>(),
  ),
  submitLongToShort: account.post(
    "long-to-short/jobs",
    takes<longToShort.LongToShortRequest, { file_id: string }>(),
  ),
  getLongToShortStatus: account.get(
    "long-to-short/jobs/:jobId",
    answers<longToShort.LongToShortStatusAnswer>(),
  ),

  // AI image tools
  getAiToolsDefaultResource: account.get("ai-tools/resources", answers<tools.AiToolsResources>()),
  submitAIToolsTask: account.post(
    "ai-tools/tasks",
    takes<tools.AiToolsTaskRequest, tasks.TaskAnswer>(),
  ),
  queryTaskStatus: account.get("ai-tools/tasks/:taskId", answers<tools.AiToolsTaskProgress>()),

  // Campaigns
  getText2VideoExamples: account.get("campaigns/examples", answers<campaigns.CampaignExamples>()),
  submitText2VideoTask: account.post(
    "campaigns/tasks",
    takes<campaigns.TextToVideoRequest, tasks.TaskAnswer>(),
  ),
  queryOmniTaskStatus: account.get(
    "campaigns/tasks/:taskId",
    takes<{ task_type: "omni_video" }, campaigns.OmniTaskAnswer>(),
  ),
};

/**
 * Taken from the constant itself, so that each row keeps its literal path and its own types:
 * `getProject` is an `Operation<"projects/:projectId", undefined, ProjectRecord>`. If the table
 * were annotated as a record of plain `Operation`, each path would widen to `string`. `PathNames`
 * would then find no names in it, what is sent and answered would become `unknown`, and a
 * misspelled operation would no longer be an error.
 */
type Operations = typeof operations;
/**
 * The union of the table's keys, such as "login" or "getProject". A key is only the name used in
 * code: renaming it leaves the request as it was, since method and path make that up. The lookups
 * below index the table with it. A row that declares nothing to send has `undefined` there, which
 * `NonNullable` turns into `never`, so `Sent<"getAccount">` is `never`. A row without any types,
 * such as `deleteProject`, also has `undefined` as its `Answer`.
 */
export type OperationName = keyof Operations;

/** What the application sends: a GET's query or the JSON body of the others. */
export type Sent<Name extends OperationName> =
  Operations[Name] extends Operation<string, infer Value> ? NonNullable<Value> : never;
/** What comes back, or for a stream, one message of it. */
export type Answer<Name extends OperationName> =
  Operations[Name] extends Operation<string, unknown, infer Value> ? Value : never;
/**
 * The values that a caller must give for a path. "ai-tools/tasks/:taskId" is split at its slashes
 * and only ":taskId" yields a name, so `queryTaskStatus` needs `{ taskId: string }`; a path
 * without such parts needs no keys. Give the values unencoded, because `fillPath` encodes them and
 * would turn a "%" into "%25". The type admits "", "." and "..", which `fillPath` refuses by
 * throwing. Keep names to letters, digits and underscores: for ":project-id" this type would ask
 * for "project-id", while `fillPath` would look up "project".
 */
export type PathValues<Name extends OperationName> = Record<
  PathNames<Operations[Name]["path"]>,
  string
>;
