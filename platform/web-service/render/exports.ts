import type { ExportParameters } from "#app/contract";
import { BMVideoProjectModel, type Size } from "#draft";
import { buildScene } from "#platform/render-engine/drawing";
import type { ExportedProject, Job, JobResult } from "../jobs/job.ts";
import type { Jobs, JobTools } from "../jobs/jobs.ts";
import { type FilmFiles, filmFilesOf } from "./film-files.ts";
import { type FilmFormat, frameRateLike } from "./film-format.ts";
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

/** The sides of the film: as the draft says, else as the project's video has them. */
export function ratioOf({ aspectRatio }: BMVideoProjectModel, { media }: ExportedProject): Size {
  const { num = 0, den = 0 } = aspectRatio ?? {};
  return num > 0 && den > 0 ? { width: num, height: den } : media;
}

/** Renders what the editor saved to films of the asset library. */
export function defineExportJob(jobs: Jobs, files: FilmFiles): void {
  const { objects, projects } = files;
  async function work({ id, account, input }: Job<"export">, tools: JobTools): Promise<JobResult> {
    const { projectId, parameters, project = projects.get(account, projectId) } = input;
    const { source, lightCopy } = project;
    const draft = BMVideoProjectModel.decode(Buffer.from(input.draft, "base64"));
    const fileOf = filmFilesOf(account, files);
    const path = await renderDraft(
      draft,
      exportFormat(parameters, ratioOf(draft, project), project.media.frameRate),
      {
        ...tools,
        fileOf: (address) => fileOf(lightCopy && address.includes(lightCopy) ? source : address),
      },
    );
    const { format, export_name: title } = parameters;
    const film = await storeFilm(objects, { id, account }, { path, title, format });
    return { films: [film] };
  }
  jobs.define("export", work, {
    estimate({ draft, parameters }) {
      const { times } = buildScene(BMVideoProjectModel.decode(Buffer.from(draft, "base64")));
      return 1000 + times.duration * millisecondsASecond[parameters.resolution];
    },
  });
}
