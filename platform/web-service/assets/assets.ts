import { extname } from "node:path";
import {
  type AssetRecord,
  LongToShortType,
  ProjectQueryAllItemType,
  type TaskProgress,
  type TextToVideoRequest,
} from "#app/contract";
import type { JobResult } from "../jobs/job.ts";
import { inJobStatus } from "../jobs/job-status.ts";
import { type JobProgress, type Jobs, unknownTask } from "../jobs/jobs.ts";
import type { Objects } from "../object-storage/objects.ts";
import type { Projects } from "../projects/projects.ts";
import type { Collection } from "../records/collection.ts";
import { describeFilm, describePicture } from "./describe-result.ts";

const { PROJECT_DRAFT, SCRIPT_TO_VIDEO } = ProjectQueryAllItemType;

/** One entry of the asset library. How far it is and what came out of it, its job knows. */
export interface Asset {
  /** The id of its job, and of the files that the job stores. */
  task_id: string;
  account: string;
  /** A code of `ProjectQueryAllItemType` or `LongToShortType`. */
  type: number;
  name: string;
  /** Of a draft, and of what was exported from one. */
  project_id?: string;
  /** The campaign that it was made for. */
  source?: TextToVideoRequest["source"];
  /** Milliseconds since 1970. */
  time: number;
}

interface AssetSelection {
  /** Whether entries of that type are among them. All are without it. */
  holds?: (type: number) => boolean;
  oldestFirst: boolean;
  skip: number;
  limit: number;
}

/** What each account has made, by the ids of the jobs. */
export class Assets {
  constructor(
    private readonly records: Collection<Asset>,
    private readonly jobs: Jobs,
    private readonly projects: Projects,
    private readonly objects: Objects,
  ) {}

  /** Lists a job from its start. */
  add(asset: Omit<Asset, "time">): void {
    this.records.put(asset.task_id, { ...asset, time: Date.now() });
  }

  /** The account's own entry, if that is no draft. */
  get(account: string, taskId: string): Asset | undefined {
    const asset = this.records.get(taskId);
    return asset?.account === account && asset.type !== PROJECT_DRAFT ? asset : undefined;
  }

  /** The draft of a captions job, by the id of the job or of its project. */
  draft(account: string, id: string): Asset | undefined {
    return this.records.find(
      (asset) =>
        asset.account === account &&
        asset.type === PROJECT_DRAFT &&
        (asset.task_id === id || asset.project_id === id),
    );
  }

  select(account: string, { holds, oldestFirst, skip, limit }: AssetSelection): Asset[] {
    const direction = oldestFirst ? 1 : -1;
    return [...this.records.values()]
      .filter((asset) => asset.account === account && (holds?.(asset.type) ?? true))
      .filter((asset) => this.isThere(asset))
      .sort((a, b) => direction * (a.time - b.time))
      .slice(skip, skip + limit);
  }

  /** A damaged project is kept, but can't be shown. */
  private isThere({ account, type, project_id }: Asset): boolean {
    return type !== PROJECT_DRAFT || !project_id || !!this.projects.find(account, project_id);
  }

  rename(asset: Asset, name: string): void {
    this.records.put(asset.task_id, { ...asset, name });
  }

  /** Ends its job too. */
  async delete({ task_id }: Asset): Promise<void> {
    this.records.delete(task_id);
    await this.jobs.stop(task_id);
  }

  /** How far the entry's job is. A draft whose speech is known needs none. */
  progressOf(asset: Asset | undefined): JobProgress {
    if (!asset) return unknownTask;
    const { account, task_id, type, project_id } = asset;
    const progress = this.jobs.progress(task_id) ?? unknownTask;
    const isDraft = type === PROJECT_DRAFT && project_id !== undefined;
    const isReady = isDraft && this.projects.get(account, project_id).transcription;
    return isReady && progress === unknownTask ? { ...unknownTask, status: "COMPLETE" } : progress;
  }

  describe(asset: Asset, origin: string): AssetRecord & TaskProgress {
    const { account, task_id, project_id, type, name, time } = asset;
    const progress = this.progressOf(asset);
    if (type === PROJECT_DRAFT && project_id) {
      const project = this.projects.describe(this.projects.get(account, project_id), origin);
      return {
        task_id,
        project_id,
        type,
        time,
        ...inJobStatus(progress),
        name: project.project_name,
        risk_result: project.risk_result,
        cover_url: project.cover_url,
        duration: project.media_info?.duration,
      };
    }
    const { result, step, ...state } = progress;
    return {
      task_id,
      project_id,
      type,
      name,
      time,
      ...state,
      ...(asset.source && { extra: { source: asset.source } }),
      ...this.describeResult(type, result, origin),
    };
  }

  private describeResult(type: number, result: JobResult | undefined, origin: string) {
    const addressOf = (key: string) => this.objects.addressOf(key, origin);
    const [picture] = result?.pictures ?? [];
    if (picture) {
      const images = result?.pictures?.map((one) => describePicture(one, addressOf)) ?? [];
      return {
        format: extname(picture.big).slice(1),
        extra: { design_ai_result: { design_ai_resource_items: images } },
      };
    }
    const films = result?.films?.map((film) => describeFilm(film, addressOf)) ?? [];
    const [film] = films;
    if (!film) return {};
    if (type === SCRIPT_TO_VIDEO) return { extra: { script_video_results: films } };
    if (isLongToShort(type)) return { extra: { long2short_results: films } };
    const { url, cover_url, duration, format } = film;
    return { url, cover_url, duration, format };
  }
}

const isLongToShort = (type: number) =>
  Object.values(LongToShortType).some((known) => known === type);
