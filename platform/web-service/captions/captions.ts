import { join } from "node:path";
import { TaskErrorCode } from "#app/contract";
import { type Job, JobFailure, type JobInputs, type JobResult } from "../jobs/job.ts";
import type { Jobs, JobTools } from "../jobs/jobs.ts";
import { makeLightCopy, needsLightCopy } from "../media/light-copy.ts";
import type { MediaFacts } from "../media/media-facts.ts";
import type { Objects } from "../object-storage/objects.ts";
import type { Project, Projects } from "../projects/projects.ts";
import { spellHotWords } from "../speech/hot-words.ts";
import { recogniseSpeech, soundsLikeEnglish } from "../speech/recognise.ts";
import type { SpokenWord } from "../speech/spoken-word.ts";
import { buildTranscript } from "../speech/transcript.ts";

/** Of the whole work. The rest prepares the film for the page. */
const speechShare = 0.8;

/** By experience half a minute for ten minutes of speech, and a moment to begin with. */
const estimate = ({ duration }: JobInputs["captions"]) => 3000 + 50 * duration;

/** Turns the film of a project into a transcript, and into a film that the page can edit. */
export function defineCaptionsJob(jobs: Jobs, projects: Projects, objects: Objects): void {
  async function work({ account, input }: Job<"captions">, tools: JobTools): Promise<JobResult> {
    const project = projects.get(account, input.projectId);
    const { path, film } = await projects.filmOf(project);
    if (!isEdited(project)) {
      const words = await readWords(film, path, input, tools);
      const transcription = buildTranscript(words, film.duration);
      if (!isEdited(projects.get(account, project.id))) {
        projects.change(project.id, { transcription });
      }
    }
    tools.report(speechShare, "VIDEO_TRANSCODING");
    await prepareFilm(project, film, path, tools);
    return {};
  }

  /** Pages show films that Chromium plays, and begin to edit when they have the pictures of it. */
  async function prepareFilm(
    { id, account, overviewJob }: Project,
    film: MediaFacts,
    path: string,
    tools: JobTools,
  ) {
    const { signal, folder, report } = tools;
    if (await needsLightCopy(path, film, signal)) {
      const copy = join(folder, "light-copy.mp4");
      await makeLightCopy(path, copy, film, {
        signal,
        report: (share) => report(speechShare + (1 - speechShare) * share),
      });
      const { key } = await objects.add(account, id, "light-copy.mp4", copy);
      projects.change(id, { lightCopy: key });
    }
    for await (const _ of jobs.follow(overviewJob)) signal.throwIfAborted();
    if (!projects.get(account, id).overview) throw new Error(`The film of ${id} has no pictures`);
  }

  jobs.define("captions", work, { estimate });
}

/** Whether somebody works with the words already. */
function isEdited({ draft, transcription }: Project): boolean {
  return draft !== undefined && transcription !== undefined;
}

async function readWords(
  { hasSound, start, duration }: MediaFacts,
  path: string,
  { language, hotWords = [] }: JobInputs["captions"],
  tools: JobTools,
): Promise<SpokenWord[]> {
  if (language && language !== "en") {
    throw new JobFailure(TaskErrorCode.SPEECH_UNSUPPORTED, `No recogniser for "${language}"`);
  }
  if (!hasSound) throw new JobFailure(TaskErrorCode.NO_SPEECH, "The film has no sound");
  const words = await recogniseSpeech(
    { path, start },
    { ...tools, report: (share, step) => tools.report(speechShare * share, step) },
    { start: 0, end: duration },
  );
  if (words.length === 0) throw new JobFailure(TaskErrorCode.NO_SPEECH, "Nobody speaks");
  if (!language && !soundsLikeEnglish(words)) {
    throw new JobFailure(TaskErrorCode.SPEECH_UNSUPPORTED, "It doesn't sound like English");
  }
  return spellHotWords(words, hotWords);
}
