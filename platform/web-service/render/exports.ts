/*
 * Defines the job that renders a saved draft and stores the film for its account, and works out
 * the film's size and frame rate from the user's choices. The draft is measured before it is
 * rendered, because its ratio decides the size. The estimate measures the same draft but renders
 * nothing.
 */
import type { ExportParameters } from "#app/contract";
import type { Size } from "#draft";
import type { Job, JobResult } from "../jobs/job.ts";
import type { Jobs, JobTools } from "../jobs/jobs.ts";
import { readBase64 } from "../records/read-base64.ts";
import { type FilmFiles, filmFilesOf } from "./film-files.ts";
import { type FilmFormat, frameRateLike } from "./film-format.ts";
import { measureDraft } from "./measure-draft.ts";
import { renderDraft } from "./render-draft.ts";
import { storeFilm } from "./store-film.ts";

const shorterSides = { "480P": 480, "720P": 720, "1080P": 1080 };
const HIGHEST_FRAME_RATE = 120;
/** By experience, for each second of a film of this height. */
const millisecondsASecond = { "480P": 200, "720P": 350, "1080P": 700 };

/** What the user chose, for a film in the ratio of the project. */
export function exportFormat(
  { resolution, frame_rate, vcodec, format, quality }: ExportParameters,
  ratio: Size,
  ownFrameRate: number,
): FilmFormat {
  // The resolution names the shorter side: 16:9 at 480P gives 480 / 9 = 53.33, so about 853.3 by
  // 480. Sides may be fractions here; sizeOf makes them even.
  const scale = shorterSides[resolution] / Math.min(ratio.width, ratio.height);
  // "Original" comes as the project's own rate.
  const frameRate = frameRateLike(Number(frame_rate) || ownFrameRate);
  return {
    width: ratio.width * scale,
    height: ratio.height * scale,
    frameRate: Math.min(HIGHEST_FRAME_RATE, frameRate),
    vcodec,
    format,
    quality,
  };
}

/** Renders what the editor saved to films of the asset library. */
export function defineExportJob(jobs: Jobs, files: FilmFiles): void {
  const { objects, projects } = files;
  async function work({ id, account, input }: Job<"export">, tools: JobTools): Promise<JobResult> {
    // A project that came with the input is used as it is; otherwise it is looked up when the job
    // runs.
    const { projectId, parameters, project = projects.get(account, projectId) } = input;
    const { source, lightCopy } = project;
    const fileOf = filmFilesOf(account, files);
    const draft = await readBase64(input.draft);
    const { ratio = project.media } = await measureDraft(draft);
    const path = await renderDraft(
      draft,
      exportFormat(parameters, ratio, project.media.frameRate),
      {
        ...tools,
        // Addresses of the light copy are swapped for the original, so the film is made from the
        // full source.
        fileOf: (address) => fileOf(lightCopy && address.includes(lightCopy) ? source : address),
      },
    );
    const { format, export_name: title } = parameters;
    const film = await storeFilm(objects, { id, account }, { path, title, format });
    return { films: [film] };
  }
  // In milliseconds: ten seconds at 720P give 1000 + 10 × 350 = 4500.
  jobs.define("export", work, {
    async estimate({ draft, parameters }) {
      const { seconds } = await measureDraft(await readBase64(draft));
      return 1000 + seconds * millisecondsASecond[parameters.resolution];
    },
  });
}
