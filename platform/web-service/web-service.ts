import { randomUUID } from "node:crypto";
import { join, parse } from "node:path";
import { fileURLToPath } from "node:url";
import { ProjectQueryAllItemType, type WaitListForm } from "#app/contract";
import { type Account, Accounts } from "./accounts/accounts.ts";
import { type MailCodeRecord, MailCodes } from "./accounts/mail-codes.ts";
import { accountOperations } from "./accounts/operations.ts";
import { type Mail, Outbox } from "./accounts/outbox.ts";
import { type TokenRecord, Tokens } from "./accounts/tokens.ts";
import { defineAiPicturesJob } from "./ai-tools/ai-pictures.ts";
import { aiToolsOperations } from "./ai-tools/operations.ts";
import { aiToolFiles } from "./ai-tools/samples.ts";
import { type Asset, Assets } from "./assets/assets.ts";
import { assetOperations } from "./assets/operations.ts";
import { campaignFiles } from "./campaigns/examples.ts";
import { campaignOperations, defineCampaignFilmJob } from "./campaigns/operations.ts";
import { defineCaptionsJob } from "./captions/captions.ts";
import { captionsOperations } from "./captions/operations.ts";
import { takeFolder } from "./data-folder.ts";
import type { Gate } from "./gate.ts";
import { OwnPages } from "./http/cross-origin.ts";
import { listen } from "./http/listen.ts";
import type { JobRecord } from "./jobs/job.ts";
import { Jobs } from "./jobs/jobs.ts";
import { linkImportOperations } from "./link-import/operations.ts";
import { LogCollector } from "./log-collector/log-collector.ts";
import { defineLongToShortJob } from "./long-to-short/long-to-short.ts";
import { longToShortOperations } from "./long-to-short/operations.ts";
import { materialOperations } from "./materials/operations.ts";
import { Stock } from "./materials/stock/stock.ts";
import { stockFiles } from "./materials/stock/stock-files.ts";
import { FileStore } from "./object-storage/file-store.ts";
import { MultipartUploads } from "./object-storage/multipart.ts";
import { Objects, type StoredObject } from "./object-storage/objects.ts";
import { StorageProtocol } from "./object-storage/protocol.ts";
import { UnusedObjects } from "./object-storage/unused-objects.ts";
import type { Handlers } from "./operations/handler.ts";
import { Router } from "./operations/router.ts";
import { projectOperations } from "./projects/operations.ts";
import { definePreparationJobs } from "./projects/prepare-film.ts";
import { type Project, Projects } from "./projects/projects.ts";
import { Collection } from "./records/collection.ts";
import { OwnStyles } from "./records/own-styles.ts";
import { defineExportJob } from "./render/exports.ts";
import { exportOperations } from "./render/operations.ts";
import { createRequestHandler } from "./request-handler.ts";
import { sampleFiles } from "./samples/sample-files.ts";
import { scriptOperations } from "./scripts/operations.ts";
import { defineScriptFilmsJob } from "./scripts/script-films.ts";
import type { StyleText } from "./scripts/styles.ts";
import { OneTimeCodes } from "./sign-in-providers/one-time-codes.ts";
import { providerOperations } from "./sign-in-providers/operations.ts";
import type { SpokenWord } from "./speech/spoken-word.ts";
import { buildTranscript } from "./speech/transcript.ts";
import { serveStaticContent } from "./static-content/static-content.ts";
import { uploadOperations } from "./uploads/operations.ts";
import { waitListOperations } from "./wait-list/operations.ts";

/** What the static-content origin serves. */
const contentFolder = fileURLToPath(new URL("static-content/files", import.meta.url));

/** Milliseconds between two looks for uploads that nobody uses. */
const CLEARING_INTERVAL = 60 * 60 * 1000;

export interface WebServiceSettings {
  /** The beta's white list: addresses, or "@domain" for all of one. Without it everybody may join. */
  admitted?: string[];
  /** Addresses on the wait list whose questionnaire is still open. */
  waiting?: string[];
  /** Origins of pages that may use the service, besides the desktop window's. See `OwnPages`. */
  pageOrigins?: string[];
  /** Origins in private networks whose films are imported by link, as those of the public web are. */
  linkOrigins?: string[];
  /** Users whose records the performance monitor keeps all, and the token that it asks with. */
  whiteUsers?: { users: string[]; token: string };
}

interface WebServiceOptions {
  /** 0 takes a free port. */
  port?: number;
  /** Port of the static content. */
  staticPort?: number;
  /** Everything that the service keeps lies in this folder, which no other service may use. */
  dataFolder: string;
  settings?: WebServiceSettings;
  gate?: Gate;
}

export interface WebService {
  /** Origin of the operations, object storage and pages, without a slash at its end. */
  address: string;
  /** Origin of the static content. */
  staticAddress: string;
  /** The folder that holds one text file per mail. */
  outboxFolder: string;
  /** Every mail sent, the newest last. */
  mails(): Mail[];
  expireToken(token: string): void;
  /**
   * Gives an account a project with this film, as if it had been captioned, and answers its id. For a
   * look at the editor without an upload.
   */
  addProject(email: string, film: string, words: SpokenWord[]): Promise<string>;
  close(): Promise<void>;
}

/** Rejects with `FolderInUse` when another service works in the data folder. */
export async function startWebService(options: WebServiceOptions): Promise<WebService> {
  const giveFolderBack = takeFolder(options.dataFolder);
  try {
    const service = await startInFolder(options);
    let closed: Promise<void> | undefined;
    const close = () => {
      closed ??= service.close().finally(giveFolderBack);
      return closed;
    };
    return { ...service, close };
  } catch (error) {
    giveFolderBack();
    throw error;
  }
}

async function startInFolder(options: WebServiceOptions): Promise<WebService> {
  const { port = 7300, staticPort = 7301, gate } = options;
  const { admitted, waiting = [], pageOrigins, linkOrigins, whiteUsers } = options.settings ?? {};
  const ownPages = new OwnPages(pageOrigins);
  const folderOf = (name: string) => join(options.dataFolder, name);
  const content = await serveStaticContent(staticPort, contentFolder, ownPages);

  const accounts = new Accounts(new Collection<Account>(folderOf("accounts")));
  const tokens = new Tokens(new Collection<TokenRecord>(folderOf("tokens")));
  const mailCodes = new MailCodes(new Collection<MailCodeRecord>(folderOf("mail-codes")));
  const outbox = new Outbox(folderOf("outbox"));
  const objects = new Objects(
    new Collection<StoredObject>(folderOf("objects")),
    new Collection(folderOf("upload-keys")),
    new FileStore(folderOf("files")),
  );
  const uploads = new MultipartUploads(objects);
  const projectRecords = new Collection<Project>(folderOf("projects"));
  const jobRecords = new Collection<JobRecord>(folderOf("jobs"));
  const unused = new UnusedObjects(
    objects,
    uploads,
    () => [...projectRecords.values(), ...jobRecords.values()],
    projectRecords.isComplete && jobRecords.isComplete,
  );
  const logCollector = new LogCollector(folderOf("log-collector"), whiteUsers);
  const jobs = new Jobs(jobRecords, folderOf("job-files"), unused, gate);
  const projects = new Projects(projectRecords, objects, jobs, unused);
  const stock = new Stock(
    folderOf("stock"),
    new Map([...stockFiles, ...sampleFiles, ...aiToolFiles, ...campaignFiles]),
  );
  const filmFiles = { objects, projects, stock };
  definePreparationJobs(jobs, projects, objects);
  defineCaptionsJob(jobs, projects);
  defineExportJob(jobs, filmFiles);
  defineLongToShortJob(jobs, filmFiles);
  defineScriptFilmsJob(jobs, filmFiles);
  defineAiPicturesJob(jobs, filmFiles);
  defineCampaignFilmJob(jobs, objects);
  const assets = new Assets(new Collection<Asset>(folderOf("assets")), jobs, projects, objects);
  const scriptStyles = new OwnStyles<StyleText>(new Collection(folderOf("script-styles")));
  const waitList = new Collection<WaitListForm>(folderOf("wait-list"));
  const codes = new OneTimeCodes();

  const isAdmitted = (email: string) =>
    !admitted || admitted.includes(email) || admitted.includes(email.replace(/.*@/, "@"));

  const handlers: Handlers = {
    ...accountOperations({ accounts, tokens, mailCodes, outbox, isAdmitted }),
    ...providerOperations({ accounts, tokens, codes }),
    ...waitListOperations(waitList, waiting),
    ...uploadOperations(objects),
    ...linkImportOperations(objects, new Set(linkOrigins)),
    ...materialOperations(objects, stock, new OwnStyles(new Collection(folderOf("font-styles")))),
    ...projectOperations(projects, assets),
    ...captionsOperations(jobs, projects, assets),
    ...assetOperations(assets),
    ...exportOperations({ jobs, assets, projects, objects }),
    ...longToShortOperations(jobs, assets, filmFiles),
    ...scriptOperations({ jobs, assets, objects, stock, styles: scriptStyles }),
    ...aiToolsOperations({ jobs, assets, objects, stock }),
    ...campaignOperations({ jobs, assets, objects, stock }),
  };
  const answer = createRequestHandler({
    accounts,
    tokens,
    logCollector,
    storage: new StorageProtocol(objects, uploads),
    stock,
    codes,
    ownPages,
    router: new Router(handlers),
    folder: jobs.folder,
    gate,
  });

  const service = await listen(port, answer, ownPages).catch(async (error) => {
    await content.close();
    throw error;
  });
  jobs.resume();
  const clear = async () => {
    await projects.dropAbandoned(({ account, id }) => assets.draft(account, id) !== undefined);
    await unused.clear();
  };
  const startClearing = () => void clear().catch(console.error);
  startClearing();
  const clearing = setInterval(startClearing, CLEARING_INTERVAL).unref();

  return {
    address: service.address,
    staticAddress: content.address,
    outboxFolder: outbox.folder,
    mails: () => outbox.mails(),
    expireToken: (token) => tokens.expire(token),
    async addProject(email, film, words) {
      const account = accounts.withEmail(email)?.id;
      if (!account) throw new Error(`Nobody has signed up as ${email}`);
      const { base: fileName, name } = parse(film);
      const { businessId, key } = await objects.add(account, randomUUID(), fileName, film);
      const { id, media } = await projects.create(account, key, name, businessId);
      projects.change(id, { transcription: buildTranscript(words, media) });
      const type = ProjectQueryAllItemType.PROJECT_DRAFT;
      assets.add({ task_id: randomUUID(), account, type, name, project_id: id });
      return id;
    },
    async close() {
      clearInterval(clearing);
      await Promise.all([service.close(), content.close()]);
      await Promise.all([jobs.close(), stock.close()]);
    },
  };
}
