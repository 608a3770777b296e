import { randomUUID } from "node:crypto";
import type { ProjectRecord, ProjectTranscription } from "#app/contract";
import { Refusal } from "../http/refusal.ts";
import type { Jobs, JobTools } from "../jobs/jobs.ts";
import { type MediaFacts, readMediaFacts, takeCover } from "../media/media-facts.ts";
import { makeOverview, type PictureSheets } from "../media/overview.ts";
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
  /** Milliseconds since 1970; old records lack it. */
  created?: number;
}

/** What records hold that were written before all was kept that is known of a film. */
type OldMediaFacts = Omit<MediaFacts, "start" | "isMisread">;

interface Overview extends Omit<PictureSheets, "sheets"> {
  /** Keys of the sheets. */
  sheets: string[];
  /** Key of the waveform. */
  waveform: string;
}

type Changeable = "name" | "editId" | "draft" | "transcription" | "overview" | "lightCopy";

/** A project whose film was chosen, and that never got captions, is kept as long for the form that shows it. */
const longestWait = 24 * 60 * 60 * 1000;

/** Names the edit of a project that has no other name for it. */
const UNNAMED_EDIT = "unnamed";

export class Projects {
  constructor(
    private readonly records: Collection<Project>,
    private readonly objects: Objects,
    private readonly jobs: Jobs,
    private readonly unused: UnusedObjects,
  ) {
    jobs.define("overview", ({ input }, tools) => this.makeOverview(input.projectId, tools), {
      isQuick: true,
    });
  }

  /** The account's own project; refuses any other id. */
  get(account: string, id: string): Project {
    const project = this.records.get(id);
    if (project?.account !== account) {
      throw new Refusal("NOT_FOUND", "The project does not exist", 404);
    }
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
    return { path, film: "start" in media ? media : await readMediaFacts(path) };
  }

  private async makeOverview(id: string, tools: JobTools) {
    const project = this.records.get(id);
    // The service may have ended before the project was kept.
    if (!project) return {};
    const { path, film } = await this.filmOf(project);
    const { pictures, waveform } = await makeOverview(path, film, tools);
    const { sheets, ...grid } = pictures;

    const add = async (name: string, content: Buffer | string) =>
      (await this.objects.add(project.account, id, name, content)).key;
    const overview = {
      ...grid,
      sheets: await Promise.all(sheets.map((sheet, index) => add(`sheet-${index + 1}.jpg`, sheet))),
      waveform: await add("waveform.json", Buffer.from(JSON.stringify(waveform))),
    };
    this.change(id, { overview });
    return {};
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
  async delete(project: Project): Promise<void> {
    this.records.delete(project.id);
    await this.jobs.stop(project.overviewJob);
    await this.unused.release(project);
  }

  /**
   * To be called now and then: deletes what a form began and nobody went on with.
   * @param isListed whether the user can find the project
   */
  async dropAbandoned(isListed: (project: Project) => boolean): Promise<void> {
    for (const project of this.records.values()) {
      const { created = 0, draft, transcription } = project;
      const isNew = created > Date.now() - longestWait;
      if (!isNew && !draft && !transcription && !isListed(project)) await this.delete(project);
    }
  }

  /** The project as pages get it. */
  describe(project: Project, origin: string): ProjectRecord {
    const { overview, lightCopy } = project;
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
      media_info: {
        url,
        file_path: project.source,
        thumbnail_url: cover,
        width,
        height,
        size: this.objects.fileOf(project.account, project.source).size,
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
