import type * as accounts from "./accounts.ts";
import type * as tools from "./ai-tools.ts";
import type * as assets from "./assets.ts";
import type * as campaigns from "./campaigns.ts";
import type * as captions from "./captions.ts";
import type * as longToShort from "./long-to-short.ts";
import type * as materials from "./materials.ts";
import {
  account,
  answers,
  anyone,
  nothing,
  type PathNames,
  type Type,
  takes,
} from "./operation.ts";
import type * as projects from "./projects.ts";
import type * as scripts from "./scripts.ts";
import type * as tasks from "./tasks.ts";
import type * as uploads from "./uploads.ts";

/**
 * Every request that the application makes to its web service. The application's client and the
 * service both work from this table, so they cannot drift apart.
 */
export const operations = {
  // Accounts
  login: anyone.post("account/login", takes<accounts.LoginForm>(), answers<accounts.TokenAnswer>()),
  register: anyone.post("account/register", takes<accounts.PasswordForm>(), nothing),
  resetPwd: anyone.post("account/reset-password", takes<accounts.PasswordForm>(), nothing),
  mail_validate_code: anyone.post("account/mail-code", takes<accounts.ValidCodeRequest>(), nothing),
  loginFederated: anyone.post(
    "account/login-federated",
    takes<accounts.FederatedLogin>(),
    answers<accounts.TokenAnswer>(),
  ),
  loginGoogle: anyone.post(
    "account/login-google",
    takes<accounts.GoogleLogin>(),
    answers<accounts.TokenAnswer>(),
  ),
  getAccount: account.get("account", nothing, answers<accounts.AccountInfo>()),
  updateUserPreferences: account.patch(
    "account/preferences",
    takes<accounts.UserPreferences>(),
    nothing,
  ),
  checkEmailWaitList: anyone.get(
    "wait-list",
    takes<{ email: string }>(),
    answers<accounts.WaitListAnswer>(),
  ),
  submitWaitlistQuery: anyone.post("wait-list", takes<accounts.WaitListForm>(), nothing),

  // Uploads
  getUploadKeys: account.post(
    "uploads",
    takes<uploads.UploadKeysRequest>(),
    answers<uploads.UploadKeysAnswer>(),
  ),
  projectUploadComplete: account.post(
    "uploads/project",
    takes<uploads.UploadedProjectFile>(),
    answers<projects.ProjectRecord>(),
  ),
  uploadMaterialComplete: account.post(
    "uploads/material",
    takes<uploads.UploadedMaterial>(),
    answers<{ url: string }>(),
  ),
  urlVideoUpload: account.post(
    "uploads/link",
    takes<{ session_id: string; url: string }>(),
    answers<uploads.LinkVideo>(),
  ),

  // Projects
  getProject: account.get("projects/:projectId", nothing, answers<projects.ProjectRecord>()),
  /** Which edit the service has now. */
  getProjectEdit: account.get(
    "projects/:projectId/edit",
    nothing,
    answers<Pick<projects.ProjectRecord, "edit_id">>(),
  ),
  saveProject: account.patch("projects/:projectId", takes<projects.ProjectChanges>(), nothing),
  deleteProject: account.post("projects/:projectId/delete", nothing, nothing),
  createProjectByKey: account.post(
    "projects",
    takes<{ key: string; title: string }>(),
    answers<{ project_id: string }>(),
  ),
  exportProjectSSE: account.stream(
    "projects/:projectId/exports",
    takes<projects.ExportParameters>(),
    answers<projects.ExportTaskMessage>(),
  ),
  exportSubtitleFile: account.post(
    "projects/:projectId/subtitles",
    takes<projects.SubtitleFileRequest>(),
    answers<{ subtitle_url?: string }>(),
  ),

  // Captions
  createAiCaptionsTask: account.post(
    "captions",
    takes<captions.CaptionsTaskRequest>(),
    answers<tasks.TaskAnswer>(),
  ),
  /** By the id of a captions task or of its project. */
  queryAiCaptionsTaskStatus: account.get(
    "captions/:id",
    nothing,
    answers<tasks.TaskProgress<tasks.JobStatus>>(),
  ),

  // Assets
  projectQueryAll: account.get("assets", takes<assets.AssetQuery>(), answers<assets.AssetPage>()),
  updateExportedVideos: account.patch("assets/:taskId", takes<{ name: string }>(), nothing),
  deleteExportedByTaskId: account.post(
    "assets/:taskId/delete",
    nothing,
    answers<tasks.TaskAnswer>(),
  ),
  /** `key` is the entry's `task_id`. The entry comes along, so that a card can show its result. */
  queryExportedStatusByProjectId: account.get(
    "assets/:key/status",
    nothing,
    answers<tasks.TaskProgress & Partial<assets.AssetRecord>>(),
  ),

  // Materials
  getBGM: account.get(
    "materials/music",
    takes<materials.MaterialQuery>(),
    answers<materials.MusicPage>(),
  ),
  searchSoundEffects: account.get(
    "materials/sound-effects",
    takes<materials.MaterialQuery>(),
    answers<materials.MaterialPage<materials.SoundItem>>(),
  ),
  searchPhotos: account.get(
    "materials/photos",
    takes<materials.MaterialQuery>(),
    answers<materials.MaterialPage<materials.VisualItem>>(),
  ),
  searchVideos: account.get(
    "materials/videos",
    takes<materials.MaterialQuery>(),
    answers<materials.MaterialPage<materials.VisualItem>>(),
  ),
  searchEmojis: account.get(
    "materials/emojis",
    takes<materials.MaterialQuery>(),
    answers<materials.MaterialPage<materials.VisualItem>>(),
  ),
  /** `path` is the object-storage key of an uploaded picture. */
  getMaterialDetail: account.get(
    "materials/detail",
    takes<{ path: string }>(),
    answers<materials.MaterialDetail>(),
  ),
  getFontList: account.get("fonts", nothing, answers<materials.FontRecord[]>()),
  getFontStyleList: account.get("font-styles", nothing, answers<materials.FontStyleList>()),
  addFontStyle: account.post(
    "font-styles",
    takes<{ styles: materials.FontStyleRecord[] }>(),
    nothing,
  ),
  updateFontStyle: account.patch(
    "font-styles",
    takes<{ styles: materials.FontStyleRecord[] }>(),
    nothing,
  ),
  deleteFontStyle: account.post("font-styles/delete", takes<{ ids: string[] }>(), nothing),
  getFlowerList: account.get("text-presets", nothing, answers<materials.TextPresetList>()),

  // Scripts
  getScriptConfigExample: account.get(
    "scripts/examples",
    nothing,
    answers<Record<string, scripts.ScriptConfigExample[]>>(),
  ),
  getTargetAudience: account.post(
    "scripts/audiences",
    takes<{ subject: string; details: string }>(),
    answers<string[]>(),
  ),
  getScriptStyleList: account.get("scripts/styles", nothing, answers<scripts.ScriptStyle[]>()),
  addScriptStyle: account.post(
    "scripts/styles",
    takes<{ title: string; custom_content: string }>(),
    nothing,
  ),
  updateScriptStyle: account.patch(
    "scripts/styles/:id",
    takes<{ title: string; custom_content: string }>(),
    nothing,
  ),
  deleteScriptStyle: account.post("scripts/styles/:id/delete", nothing, nothing),
  generateScript: account.post(
    "scripts",
    takes<scripts.ScriptRequest>(),
    answers<scripts.GeneratedScript[]>(),
  ),
  submitScriptToVideo: account.post(
    "scripts/jobs",
    takes<scripts.ScriptToVideoRequest>(),
    answers<{ project_id: string }>(),
  ),
  getJobStatus: account.get("scripts/jobs/:jobId", nothing, answers<scripts.ScriptJobProgress>()),

  // Long to short
  getLongToShortResources: account.get(
    "long-to-short/resources",
    nothing,
    answers<longToShort.LongToShortResources>(),
  ),
  submitLongToShort: account.post(
    "long-to-short/jobs",
    takes<longToShort.LongToShortRequest>(),
    answers<{ file_id: string }>(),
  ),
  getLongToShortStatus: account.get(
    "long-to-short/jobs/:jobId",
    nothing,
    answers<longToShort.LongToShortProgress>(),
  ),

  // AI image tools
  getAiToolsDefaultResource: account.get(
    "ai-tools/resources",
    nothing,
    answers<tools.AiToolsResources>(),
  ),
  submitAIToolsTask: account.post(
    "ai-tools/tasks",
    takes<tools.AiToolsTaskRequest>(),
    answers<tasks.TaskAnswer>(),
  ),
  queryTaskStatus: account.get(
    "ai-tools/tasks/:taskId",
    nothing,
    answers<tools.AiToolsTaskProgress>(),
  ),

  // Campaigns
  getText2VideoExamples: account.get(
    "campaigns/examples",
    nothing,
    answers<campaigns.CampaignExamples>(),
  ),
  submitText2VideoTask: account.post(
    "campaigns/tasks",
    takes<campaigns.TextToVideoRequest>(),
    answers<tasks.TaskAnswer>(),
  ),
  queryOmniTaskStatus: account.get(
    "campaigns/tasks/:taskId",
    takes<{ task_type: "omni_video" }>(),
    answers<campaigns.OmniTaskAnswer>(),
  ),
};

type Operations = typeof operations;
type Stated<Row> = Row extends Type<infer Value> ? Value : never;
export type OperationName = keyof Operations;

/** What the application sends: a GET's query or the JSON body of the others. */
export type Sent<Name extends OperationName> = NonNullable<Stated<Operations[Name]["sent"]>>;
/** What comes back, or for a stream, one message of it. */
export type Answer<Name extends OperationName> = Stated<Operations[Name]["answers"]>;
export type PathValues<Name extends OperationName> = Record<
  PathNames<Operations[Name]["path"]>,
  string
>;

/** What the service gets. It came over the network, so each field has yet to be checked. */
export type Received<Name extends OperationName> = {
  readonly [Key in Sent<Name> extends infer Form
    ? Form extends unknown
      ? keyof Form
      : never
    : never]?: unknown;
};
