import { join } from "node:path";
import type { Job, JobResult } from "../jobs/job.ts";
import type { Jobs, JobTools } from "../jobs/jobs.ts";
import { makeLightCopy, needsLightCopy } from "../media/light-copy.ts";
import { makeOverview } from "../media/overview.ts";
import { refusingUnreadable } from "../media/refusing-unreadable.ts";
import type { Objects } from "../object-storage/objects.ts";
import type { Projects } from "./projects.ts";

/** By experience, for each second of a film that needs a light copy. */
const MILLISECONDS_A_SECOND = 250;

/** Makes what pages need of a film besides its words: pictures and sound at a glance, and a copy that plays. */
export function definePreparationJobs(jobs: Jobs, projects: Projects, objects: Objects): void {
  async function addOverview(job: Job<"overview">, tools: JobTools): Promise<JobResult> {
    const { account, input } = job;
    const project = projects.find(account, input.projectId);
    // The service may have ended before the project was kept.
    if (!project) return {};
    const { path, film } = await projects.filmOf(project);
    const { pictures, waveform } = await refusingUnreadable(makeOverview(path, film, tools));
    const { sheets, ...grid } = pictures;

    const add = async (name: string, content: Buffer | string) =>
      (await objects.add(account, project.id, name, content)).key;
    const overview = {
      ...grid,
      sheets: await Promise.all(sheets.map((sheet, index) => add(`sheet-${index + 1}.jpg`, sheet))),
      waveform: await add("waveform.json", Buffer.from(JSON.stringify(waveform))),
    };
    projects.change(project.id, { overview });
    return {};
  }

  async function addLightCopy(job: Job<"lightCopy">, tools: JobTools): Promise<JobResult> {
    const { account, input } = job;
    const project = projects.get(account, input.projectId);
    const { path, film } = await projects.filmOf(project);
    if (!(await needsLightCopy(path, film, tools.signal))) return {};
    const copy = join(tools.folder, "light-copy.mp4");
    await refusingUnreadable(makeLightCopy(path, copy, film, tools));
    const { key } = await objects.add(account, project.id, "light-copy.mp4", copy);
    projects.change(project.id, { lightCopy: key });
    return {};
  }

  jobs.define("overview", addOverview, { lane: "quick" });
  jobs.define("lightCopy", addLightCopy, {
    estimate: ({ projectId }, account) =>
      1000 + MILLISECONDS_A_SECOND * projects.get(account, projectId).media.duration,
  });
}
