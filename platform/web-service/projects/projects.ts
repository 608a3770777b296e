import { randomUUID } from "node:crypto";
import type { ProjectRecord } from "#app/contract";
import { Refusal } from "../http/refusal.ts";
import { type MediaFacts, readMediaFacts, takePicture } from "../media/media-facts.ts";
import type { Objects } from "../object-storage/objects.ts";
import type { Collection } from "../records/collection.ts";

export interface Project {
  id: string;
  account: string;
  name: string;
  fileName: string;
  /** Key of the video that the project edits. */
  source: string;
  /** Key of a picture of it. */
  cover: string;
  media: MediaFacts;
  /** As the editor saved it last. */
  draft?: string;
}

export class Projects {
  readonly #records: Collection<Project>;
  readonly #objects: Objects;

  constructor(records: Collection<Project>, objects: Objects) {
    this.#records = records;
    this.#objects = objects;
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
    return this.create(account, source?.key ?? "", fileName, businessId);
  }

  /** Starts a project with a stored video. */
  async create(account: string, source: string, fileName: string, id: string = randomUUID()) {
    const { path } = this.#objects.fileOf(account, source);
    const media = await readMediaFacts(path);
    const picture = await takePicture(path, Math.min(1, media.duration / 2));
    const cover = await this.#objects.add(account, id, "cover.jpg", picture);
    const name = fileName.replace(/\.\w+$/, "");
    const project = { id, account, name, fileName, source, cover: cover.key, media };
    this.#records.put(id, project);
    return project;
  }

  change(project: Project, change: Partial<Pick<Project, "name" | "draft">>): void {
    this.#records.put(project.id, { ...project, ...change });
  }

  /** Deletes the project with its files, except what another project still plays. */
  async delete({ id }: Project): Promise<void> {
    this.#records.delete(id);
    for (const { key } of this.#objects.of(id)) {
      if (!this.#records.find(({ source }) => source === key)) await this.#objects.delete(key);
    }
  }

  describe(project: Project, origin: string): ProjectRecord {
    const { width, height, duration, frameRate } = project.media;
    const url = this.#objects.addressOf(project.source, origin);
    const cover = this.#objects.addressOf(project.cover, origin);
    return {
      project_id: project.id,
      project_name: project.name,
      file_name: project.fileName,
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
      bm_draft: project.draft,
    };
  }
}
