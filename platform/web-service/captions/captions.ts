import { TaskErrorCode } from "#app/contract";
import { type Job, JobFailure, type JobInputs, type JobResult } from "../jobs/job.ts";
import type { Jobs, JobTools } from "../jobs/jobs.ts";
import type { MediaFacts } from "../media/media-facts.ts";
import type { Project, Projects } from "../projects/projects.ts";
import { spellHotWords } from "../speech/hot-words.ts";
import { recogniseSpeech, soundsLikeEnglish } from "../speech/recognise.ts";
import type { SpokenWord } from "../speech/spoken-word.ts";
import { buildTranscript } from "../speech/transcript.ts";

/** By experience half a minute for ten minutes of speech, and a moment to begin with. */
const estimate = ({ duration }: JobInputs["captions"]) => 3000 + 50 * duration;

/** Turns the film of a project into a transcript. The editor opens with it, and gets all else later. */
export function defineCaptionsJob(jobs: Jobs, projects: Projects): void {
  async function work({ account, input }: Job<"captions">, tools: JobTools): Promise<JobResult> {
    const project = projects.get(account, input.projectId);
    projects.makeOverview(project);
    const { path, film } = await projects.filmOf(project);
    if (!isEdited(project)) {
      const words = await readWords(film, path, input, tools);
      const transcription = buildTranscript(words, film);
      if (!isEdited(projects.get(account, project.id))) {
        projects.change(project.id, { transcription });
      }
    }
    const prepared = projects.get(account, project.id);
    if (jobs.progress(prepared.overviewJob)?.error_code === TaskErrorCode.MEDIA_UNREADABLE) {
      throw new JobFailure(TaskErrorCode.MEDIA_UNREADABLE, "No pictures can be made of the film");
    }
    // It may have failed since the words were begun.
    projects.makeOverview(prepared);
    projects.makeLightCopy(prepared);
    return {};
  }

  jobs.define("captions", work, { lane: "captions", estimate });
}

/** Whether somebody works with the words already. */
function isEdited({ draft, transcription }: Project): boolean {
  return draft !== undefined && transcription !== undefined;
}

async function readWords(
  film: MediaFacts,
  path: string,
  { language, hotWords = [] }: JobInputs["captions"],
  tools: JobTools,
): Promise<SpokenWord[]> {
  if (language && language !== "en") {
    throw new JobFailure(TaskErrorCode.SPEECH_UNSUPPORTED, `No recogniser for "${language}"`);
  }
  if (!film.hasSound) throw new JobFailure(TaskErrorCode.NO_SPEECH, "The film has no sound");
  const words = await recogniseSpeech({ path, ...film }, tools, { start: 0, end: film.duration });
  if (words.length === 0) throw new JobFailure(TaskErrorCode.NO_SPEECH, "Nobody speaks");
  if (!language && !soundsLikeEnglish(words)) {
    throw new JobFailure(TaskErrorCode.LANGUAGE_DOUBTFUL, "It doesn't sound like English");
  }
  return spellHotWords(words, hotWords);
}
