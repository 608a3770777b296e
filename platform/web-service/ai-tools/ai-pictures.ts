import type { Canvas } from "@napi-rs/canvas";
import { TaskErrorCode } from "#app/contract";
import { type Job, JobFailure, type JobResult, type ResultPicture } from "../jobs/job.ts";
import type { Jobs, JobTools } from "../jobs/jobs.ts";
import type { Stock } from "../materials/stock/stock.ts";
import type { Objects } from "../object-storage/objects.ts";
import { readPicture } from "../pictures/read-picture.ts";
import type { Projects } from "../projects/projects.ts";
import { filmFilesOf } from "../render/film-files.ts";
import { encodePicture, shrink } from "./encode-picture.ts";
import { type MadePictures, makePictures } from "./make-pictures.ts";

/** By experience, in milliseconds. */
const USUAL_TIME = 4000;
/** Of the work; the rest stores the results. */
const MAKING_SHARE = 0.8;
/** Shorter side of the copies for cards, which show the middle of a result. */
const CARD_SIDE = 320;
/** Longer side of the copies for the page. */
const MEDIUM_SIDE = 1080;

/** Makes the pictures of the AI tools. */
export function defineAiPicturesJob(
  jobs: Jobs,
  files: { objects: Objects; projects: Projects; stock: Stock },
): void {
  async function work(job: Job<"aiPictures">, { signal, report }: JobTools): Promise<JobResult> {
    const fileOf = filmFilesOf(job.account, files);
    const made = await makePictures(job.input, {
      signal,
      report: (share) => report(MAKING_SHARE * share),
      async read(key) {
        const path = await fileOf(key);
        if (!path) throw new JobFailure(TaskErrorCode.MEDIA_UNREADABLE, `No picture: "${key}"`);
        return readPicture(path, signal);
      },
    });
    const pictures: ResultPicture[] = [];
    for (const [index, picture] of made.pictures.entries()) {
      signal.throwIfAborted();
      pictures.push(await store(job, `${index + 1}`, picture, made.format));
      report(MAKING_SHARE + ((1 - MAKING_SHARE) * pictures.length) / made.pictures.length);
    }
    return { pictures };
  }

  async function store(
    { account, id }: Job,
    name: string,
    picture: Canvas,
    format: MadePictures["format"],
  ): Promise<ResultPicture> {
    const add = async (size: string, canvas: Canvas) => {
      const bytes = await encodePicture(canvas, format);
      return (await files.objects.add(account, id, `${name}-${size}.${format}`, bytes)).key;
    };
    const { width, height } = picture;
    const smallSide = (CARD_SIDE * Math.max(width, height)) / Math.min(width, height);
    return {
      small: await add("small", shrink(picture, smallSide)),
      medium: await add("medium", shrink(picture, MEDIUM_SIDE)),
      big: await add("big", picture),
    };
  }

  jobs.define("aiPictures", work, { lane: "quick", estimate: () => USUAL_TIME });
}
