import { randomUUID } from "node:crypto";
import type { ProjectRecord } from "#app/contract";
import { Refusal } from "../http/refusal.ts";
import { type MediaFacts, readMediaFacts, takePicture } from "../media/media-facts.ts";
import { makePictureSheets, makeWaveform, type PictureSheets } from "../media/overview.ts";
import type { Objects } from "../object-storage/objects.ts";
import type { Collection } from "../records/collection.ts";

export interface Project {
  id: string;
  account: string;
  name: string;
  /** Key of the video that the project edits. */
  source: string;
  /** Key of a picture of it. */
  cover: string;
  media: MediaFacts;
  /** As the editor saved it last. */
  draft?: string;
  /** Pictures and sound at a glance; absent until made. */
  overview?: Overview;
}

interface Overview extends Omit<PictureSheets, "sheets"> {
  /** Keys of the sheets. */
  sheets: string[];
  /** Key of the waveform. */
  waveform: string;
}

export class Projects {
  readonly #records: Collection<Project>;
  readonly #objects: Objects;
  readonly #closing = new AbortController();
  readonly #making = new Set<Promise<void>>();

  constructor(records: Collection<Project>, objects: Objects) {
    this.#records = records;
    this.#objects = objects;
    // What an earlier end of the service interrupted.
    for (const project of records.values()) if (!project.overview) this.#startOverview(project);
  }

  /** Stops the work in the background. The next start takes it up again. */
  async close(): Promise<void> {
    this.#closing.abort();
    await Promise.all(this.#making);
  }

  /** The account's own project; refuses any other id. */
  get(account: string, id: string): Project {
    const project = this.#records.get(id);
    if (project?.account !== account) {
      throw new Refusal("NOT_FOUND", "The project does not exist", 404);
    }
    return project;
  }

  /** Starts the project of an upload, or finds it when the page tells of the same upload again. */
  async ofUpload(account: string, businessId: string, fileName: string): Promise<Project> {
    if (this.#records.get(businessId)) return this.get(account, businessId);
    const source = this.#objects.of(businessId).find((object) => object.fileName === fileName);
    const name = fileName.replace(/\.\w+$/, "");
    return this.create(account, source?.key ?? "", name, businessId);
  }

  /** Starts a project with a stored video. */
  async create(account: string, source: string, name: string, id: string = randomUUID()) {
    const { path } = this.#objects.fileOf(account, source);
    const media = await readMediaFacts(path);
    const picture = await takePicture(path, Math.min(1, media.duration / 2));
    const cover = await this.#objects.add(account, id, "cover.jpg", picture);
    const project = { id, account, name, source, cover: cover.key, media };
    this.#records.put(id, project);
    this.#startOverview(project);
    return project;
  }

  #startOverview(project: Project): void {
    const making = this.#makeOverview(project)
      .catch((error) => {
        // Closing and deleting take the ground from under it.
        const wanted = !this.#closing.signal.aborted && this.#records.get(project.id);
        if (wanted) console.error(error);
      })
      .finally(() => this.#making.delete(making));
    this.#making.add(making);
  }

  async #makeOverview({ id, account, source, media }: Project): Promise<void> {
    const { path } = this.#objects.fileOf(account, source);
    const { signal } = this.#closing;
    const { sheets, ...grid } = await makePictureSheets(path, media, signal);
    const waveform = Buffer.from(JSON.stringify(await makeWaveform(path, media, signal)));
    if (!this.#records.get(id)) return;

    const add = async (name: string, bytes: Buffer) =>
      (await this.#objects.add(account, id, name, bytes)).key;
    const overview = {
      ...grid,
      sheets: await Promise.all(sheets.map((sheet, index) => add(`sheet-${index + 1}.jpg`, sheet))),
      waveform: await add("waveform.json", waveform),
    };
    const project = this.#records.get(id);
    if (project) this.#records.put(id, { ...project, overview });
    else await this.deleteFiles(id);
  }

  change(project: Project, change: Partial<Pick<Project, "name" | "draft">>): void {
    this.#records.put(project.id, { ...project, ...change });
  }

  /** Deletes the project with its files. A film that another project plays is that one's from now on. */
  async delete({ id }: Project): Promise<void> {
    this.#records.delete(id);
    await this.deleteFiles(id);
  }

  /** Deletes what belongs to a business id, except films that another project plays. */
  async deleteFiles(businessId: string): Promise<void> {
    for (const object of this.#objects.of(businessId)) {
      const heir = this.#records.find(({ source }) => source === object.key);
      if (heir) this.#objects.passOn(object, heir.id);
      else await this.#objects.delete(object.key);
    }
  }

  describe(project: Project, origin: string): ProjectRecord {
    const { overview } = project;
    const { width, height, duration, frameRate } = project.media;
    const url = this.#objects.addressOf(project.source, origin);
    const cover = this.#objects.addressOf(project.cover, origin);
    return {
      project_id: project.id,
      project_name: project.name,
      file_name: this.#objects.get(project.source)?.fileName,
      cover_url: cover,
      video_url: url,
      media_info: {
        url,
        file_path: project.source,
        thumbnail_url: cover,
        width,
        height,
        size: this.#objects.fileOf(project.account, project.source).size,
        duration,
        frame_rate: frameRate,
      },
      sprite: overview && {
        urls: overview.sheets.map((key) => this.#objects.addressOf(key, origin)),
        column: overview.column,
        unitWidth: overview.unitWidth,
        unitHeight: overview.unitHeight,
        intervalTime: overview.intervalTime,
      },
      waveform_url: overview && this.#objects.addressOf(overview.waveform, origin),
      bm_draft: project.draft,
    };
  }
}
