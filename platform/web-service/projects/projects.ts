import { randomUUID } from "node:crypto";
import {
  type ProjectRecord,
  type ProjectTranscription,
  TaskErrorCode,
  TaskStatus,
} from "#app/contract";
import { Refusal } from "../http/refusal.ts";
import { type Jobs, unknownTask } from "../jobs/jobs.ts";
import { type MediaFacts, readMediaFacts, takeCover } from "../media/media-facts.ts";
import type { PictureSheets } from "../media/overview.ts";
import type { Objects } from "../object-storage/objects.ts";
import type { UnusedObjects } from "../object-storage/unused-objects.ts";
import type { Collection } from "../records/collection.ts";

export interface Project {
  id: string;
  account: string;
  name: string;
  /** Key of the video that the project edits. */
  source: string;
  /** Key of a picture of it. */
  cover: string;
  media: MediaFacts | OldMediaFacts;
  /** The last change of draft or transcription; absent when that came before changes had names. */
  editId?: string;
  /** As the editor saved it last. */
  draft?: string;
  /** What is said in the video; absent until recognised. */
  transcription?: ProjectTranscription;
  /** Pictures and sound at a glance; absent until made. */
  overview?: Overview;
  /** The job that makes it. */
  overviewJob: string;
  /** Key of a copy for pages that can't show the video itself. */
  lightCopy?: string;
  /** The job that makes it, if there has to be one; absent until there are words. */
  lightCopyJob?: string;
  /** Milliseconds since 1970; old records lack it. */
  created?: number;
}

/** What records hold that were written before all was kept that is known of a film. */
type OldMediaFacts = Omit<MediaFacts, "start" | "firstPicture" | "isMisread">;

interface Overview extends Omit<PictureSheets, "sheets"> {
  /** Keys of the sheets. */
  sheets: string[];
  /** Key of the waveform. */
  waveform: string;
}

type Changeable =
  | "name"
  | "editId"
  | "draft"
  | "transcription"
  | "overview"
  | "overviewJob"
  | "lightCopy"
  | "lightCopyJob";

/** A project whose film was chosen, and that never got captions, is kept as long for the form that shows it. */
const LONGEST_WAIT = 24 * 60 * 60 * 1000;

/** An open editor asks every few seconds for what is missing. What failed is made again after this time. */
const RETRY_PAUSE = 60 * 1000;

/** Names the edit of a project that has no other name for it. */
const UNNAMED_EDIT = "unnamed";

export class Projects {
  constructor(
    private readonly records: Collection<Project>,
    private readonly objects: Objects,
    private readonly jobs: Jobs,
    private readonly unused: UnusedObjects,
  ) {}

  /** The account's own project. */
  find(account: string, id: string): Project | undefined {
    const project = this.records.get(id);
    return project?.account === account ? project : undefined;
  }

  /** The same; refuses any other id. */
  get(account: string, id: string): Project {
    const project = this.find(account, id);
    if (!project) throw new Refusal("NOT_FOUND", "The project does not exist", 404);
    return project;
  }

  /** Starts the project of an upload, or finds it when the page tells of the same upload again. */
  async ofUpload(account: string, businessId: string, fileName: string): Promise<Project> {
    if (this.records.get(businessId)) return this.get(account, businessId);
    const source = this.objects
      .all()
      .find((object) => object.businessId === businessId && object.fileName === fileName);
    const name = fileName.replace(/\.\w+$/, "");
    return this.create(account, source?.key ?? "", name, businessId);
  }

  /** Starts a project with a stored video. */
  async create(account: string, source: string, name: string, id: string = randomUUID()) {
    const { path } = this.objects.fileOf(account, source);
    const media = await readMediaFacts(path);
    const cover = await this.objects.add(account, id, "cover.jpg", await takeCover(path, media));
    // Refuses a video that was deleted in the meantime.
    this.objects.fileOf(account, source);
    const overviewJob = this.jobs.start("overview", account, { projectId: id });
    const created = Date.now();
    const project = { id, account, name, source, cover: cover.key, media, overviewJob, created };
    this.records.put(id, project);
    return project;
  }

  /** The file of the project's film, and all that work on it has to know. */
  async filmOf({ account, source, media }: Project): Promise<{ path: string; film: MediaFacts }> {
    const { path } = this.objects.fileOf(account, source);
    return { path, film: "firstPicture" in media ? media : await readMediaFacts(path) };
  }

  /** Has pictures and waveform made, unless they are there or under way. */
  makeOverview({ id, account, overview, overviewJob }: Project): void {
    if (overview || this.jobs.isUnderWay(overviewJob)) return;
    this.change(id, { overviewJob: this.jobs.start("overview", account, { projectId: id }) });
    this.forget(overviewJob);
  }

  /** Has a light copy made, if the film needs one, unless it is there or under way. */
  makeLightCopy({ id, account, lightCopy, lightCopyJob }: Project): void {
    if (lightCopy || (lightCopyJob && this.jobs.isUnderWay(lightCopyJob))) return;
    this.change(id, { lightCopyJob: this.jobs.start("lightCopy", account, { projectId: id }) });
    if (lightCopyJob) this.forget(lightCopyJob);
  }

  /** A job that failed has no use once another does the same. */
  private forget(job: string): void {
    void this.jobs.stop(job).catch(console.error);
  }

  /**
   * Has made again what is missing because its program was killed, say, or the disk was full. If that can't even
   * be begun, the project opens all the same.
   */
  mend(project: Project): void {
    try {
      if (this.canTryAgain(project.overviewJob)) this.makeOverview(project);
      if (this.canTryAgain(project.lightCopyJob)) this.makeLightCopy(project);
    } catch (error) {
      console.error(error);
    }
  }

  private canTryAgain(job = ""): boolean {
    return this.isAwaited(job) && this.jobs.startOf(job) < Date.now() - RETRY_PAUSE;
  }

  /** Whether the job, or another try, may still bring what it is to make. */
  private isAwaited(job = ""): boolean {
    const { status, error_code } = this.jobs.progress(job) ?? unknownTask;
    return status !== TaskStatus.COMPLETE && error_code !== TaskErrorCode.MEDIA_UNREADABLE;
  }

  /** Changes what is stored now, which may be newer than the record that the caller read. */
  change(id: string, change: Partial<Pick<Project, Changeable>>): void {
    const project = this.records.get(id);
    if (project) this.records.put(id, changed(project, change));
  }

  /**
   * Changes what the page saved, which may be long.
   * @param check refuses the change for what is stored at that moment
   */
  async save(
    { account, id }: Project,
    change: Partial<Pick<Project, Changeable>>,
    check: (stored: Project) => void,
  ): Promise<void> {
    await this.records.putLater(id, () => {
      const stored = this.get(account, id);
      check(stored);
      return changed(stored, change);
    });
  }

  editOf({ editId = UNNAMED_EDIT }: Project): string {
    return editId;
  }

  /** The key of the video that a light copy was made of; any other key stays as it is. */
  originalOf(key: string): string {
    return this.records.find(({ lightCopy }) => lightCopy === key)?.source ?? key;
  }

  /** Deletes the project with all files that nothing else uses. */
  async delete({ id }: Project): Promise<void> {
    const project = this.records.get(id);
    if (!project) return;
    this.records.delete(id);
    const { overviewJob, lightCopyJob } = project;
    await this.jobs.stop(overviewJob);
    if (lightCopyJob) await this.jobs.stop(lightCopyJob);
    await this.unused.release(project);
  }

  /**
   * To be called now and then: deletes what a form began and nobody went on with.
   * @param isListed whether the user can find the project
   */
  async dropAbandoned(isListed: (project: Project) => boolean): Promise<void> {
    for (const project of this.records.values()) {
      const { created = 0, draft, transcription } = project;
      const isNew = created > Date.now() - LONGEST_WAIT;
      if (!isNew && !draft && !transcription && !isListed(project)) await this.delete(project);
    }
  }

  /** The project as pages get it. */
  describe(project: Project, origin: string): ProjectRecord {
    const { overview, lightCopy, lightCopyJob } = project;
    const { width, height, duration, frameRate } = project.media;
    const addressOf = (key: string) => this.objects.addressOf(key, origin);
    const url = addressOf(project.source);
    const cover = addressOf(project.cover);
    return {
      project_id: project.id,
      project_name: project.name,
      file_name: this.objects.get(project.source)?.fileName,
      cover_url: cover,
      video_url: url,
      medium_url: lightCopy && addressOf(lightCopy),
      is_medium_pending: !lightCopy && this.isAwaited(lightCopyJob),
      media_info: {
        url,
        file_path: project.source,
        thumbnail_url: cover,
        width,
        height,
        size: this.objects.get(project.source)?.file?.size,
        duration,
        frame_rate: frameRate,
      },
      sprite: overview && {
        urls: overview.sheets.map(addressOf),
        column: overview.column,
        unitWidth: overview.unitWidth,
        unitHeight: overview.unitHeight,
        intervalTime: overview.intervalTime,
      },
      waveform_url: overview && addressOf(overview.waveform),
      risk_result: this.jobs.progress(project.overviewJob)?.risk_result,
      edit_id: this.editOf(project),
      bm_draft: project.draft,
      transcription: project.transcription,
    };
  }
}

function changed(project: Project, change: Partial<Pick<Project, Changeable>>): Project {
  // Whoever writes it: pages that hold the edit before have to notice.
  const isEdit = change.draft !== undefined || change.transcription !== undefined;
  return { ...project, ...(isEdit && { editId: randomUUID() }), ...change };
}
