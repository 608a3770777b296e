import { join } from "node:path";
import { TaskErrorCode } from "#app/contract";
import { BMVideoProjectModel, type Size } from "#draft";
import { type FilmScript, type Job, JobFailure, type JobResult } from "../jobs/job.ts";
import type { Jobs, JobTools } from "../jobs/jobs.ts";
import { probe } from "../media/probe.ts";
import type { FileOf } from "../render/draft-files.ts";
import { type FilmFiles, filmFilesOf } from "../render/film-files.ts";
import type { FilmFormat } from "../render/film-format.ts";
import { renderDraft } from "../render/render-draft.ts";
import { storeFilm } from "../render/store-film.ts";
import { speak } from "../speech/speak.ts";
import { buildFilmDraft, type SpokenSentence } from "./film-draft.ts";
import { secondsToSay, voiceOf } from "./language.ts";
import { type Material, SHORTEST_SHOT } from "./shots.ts";
import { spokenSentences } from "./spoken-sentences.ts";

/** The frames that the form offers, in pixels. */
export const frames: Record<string, Size> = {
  "9:16": { width: 1080, height: 1920 },
  "16:9": { width: 1920, height: 1080 },
  "1:1": { width: 1080, height: 1080 },
};
/** By experience, for each second of a film. */
const MILLISECONDS_A_SECOND = 700;
/** Of the work on a film. */
const SPEECH_SHARE = 0.1;

/** Makes a film of each script: a voice says it over the materials. */
export function defineScriptFilmsJob(jobs: Jobs, files: FilmFiles): void {
  async function work(job: Job<"scriptFilms">, tools: JobTools): Promise<JobResult> {
    const { scripts, materials: keys, ratio } = job.input;
    const fileOf = filmFilesOf(job.account, files);
    const materials = await Promise.all(keys.map((key) => readMaterial(key, fileOf, tools.signal)));
    const frame = frames[ratio];
    if (!frame) throw new Error(`No film has the ratio "${ratio}"`);
    const format: FilmFormat = { ...frame, frameRate: 25, vcodec: "h264", format: "mp4" };

    const films = [];
    for (const [index, script] of scripts.entries()) {
      const name = `film-${index + 1}`;
      const report = (share: number) => tools.report((index + share) / scripts.length);
      const voice = await speakScript(script, join(tools.folder, name), tools.signal);
      report(SPEECH_SHARE);
      const isVoice = (address: string) => voice.some((said) => said.address === address);
      const draft = buildFilmDraft(voice, materials, frame);
      const path = await renderDraft(BMVideoProjectModel.encode(draft).finish(), format, {
        ...tools,
        report: (share) => report(SPEECH_SHARE + (1 - SPEECH_SHARE) * share),
        fileOf: (address) => (isVoice(address) ? address : fileOf(address)),
      });
      const { title, description } = script;
      const film = { ...format, path, title, name };
      films.push({ ...(await storeFilm(files.objects, job, film)), description });
    }
    return { films };
  }

  jobs.define("scriptFilms", work, {
    estimate: ({ scripts }) =>
      1000 + MILLISECONDS_A_SECOND * secondsToSay(scripts.map(({ text }) => text).join(" ")),
  });
}

async function readMaterial(key: string, fileOf: FileOf, signal: AbortSignal): Promise<Material> {
  const path = await fileOf(key);
  const probed = path ? await probe(path, signal).catch(() => undefined) : undefined;
  signal.throwIfAborted();
  if (!probed?.picture) {
    throw new JobFailure(TaskErrorCode.MEDIA_UNREADABLE, `"${key}" can't be read`);
  }
  const { duration, picture } = probed;
  const { width, height } = picture;
  // What moves for a moment only is shown as a picture.
  return { address: key, width, height, duration: duration >= SHORTEST_SHOT ? duration : 0 };
}

/** Some voices would read out what they show. */
const EMOJIS = /\p{Extended_Pictographic}|\u{200d}|\u{fe0f}/gu;

async function speakScript(
  { text, language }: FilmScript,
  path: string,
  signal: AbortSignal,
): Promise<SpokenSentence[]> {
  const spoken: SpokenSentence[] = [];
  for (const [index, sentence] of spokenSentences(text).entries()) {
    const address = `${path}-${index + 1}.wav`;
    await speak(sentence.replace(EMOJIS, " "), voiceOf(sentence, language), address, signal);
    const { duration } = await probe(address, signal);
    spoken.push({ text: sentence, address, duration });
  }
  return spoken;
}
