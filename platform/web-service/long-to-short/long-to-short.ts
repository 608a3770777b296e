import { LongToShortType, TaskErrorCode } from "#app/contract";
import { BMVideoProjectModel } from "#draft";
import { type Job, JobFailure, type JobInputs, type JobResult } from "../jobs/job.ts";
import type { Jobs, JobTools } from "../jobs/jobs.ts";
import { type MediaFacts, readMediaFacts } from "../media/media-facts.ts";
import { type FilmFiles, filmFilesOf } from "../render/film-files.ts";
import { renderDraft } from "../render/render-draft.ts";
import { storeFilm } from "../render/store-film.ts";
import { recogniseSpeech, soundsLikeEnglish } from "../speech/recognise.ts";
import type { Stretch } from "../speech/sound.ts";
import { chooseClips } from "./choose-clips.ts";
import { draftClip, formatOfClip } from "./clip-draft.ts";
import { describeClip } from "./clip-texts.ts";
import { cutPart } from "./cut-part.ts";
import { cutScenes, cutSpeech, type Moment } from "./moments.ts";
import { findPictureChanges } from "./scene-changes.ts";
import { stretchOf } from "./spans.ts";

/** Of the whole work. The rest makes the clips. */
const LISTENING_SHARE = 0.3;

/** By experience, clips take longest; how long they are shows only when the film was listened to. */
function estimate({ type, clip_begin = 0, clip_end = 600 }: JobInputs["longToShort"]) {
  const seconds = clip_end - clip_begin;
  if (type === LongToShortType.NO_CLIPPING) return 3000 + 20 * seconds;
  return 5000 + 50 * seconds + 700 * Math.min(120, seconds / 2);
}

/** Makes short films of a long one. */
export function defineLongToShortJob(jobs: Jobs, files: FilmFiles): void {
  async function work(job: Job<"longToShort">, tools: JobTools): Promise<JobResult> {
    const { account, input } = job;
    const fileOf = filmFilesOf(account, files);
    const film = await fileOf(input.file_bs_key);
    if (!film) throw new JobFailure(TaskErrorCode.MEDIA_UNREADABLE, "The film is gone");
    const media = await readMediaFacts(film).catch((error) => {
      throw new JobFailure(TaskErrorCode.MEDIA_UNREADABLE, String(error));
    });
    const part = {
      start: input.clip_begin ?? 0,
      end: Math.min(media.duration, input.clip_end ?? media.duration),
    };
    if (part.end <= part.start) {
      throw new JobFailure(TaskErrorCode.DURATION_UNSUITABLE, "The film ends before the interval");
    }
    const keep = (path: string, title: string, name?: string) =>
      storeFilm(files.objects, job, { path, title, format: "mp4", name });

    const render = (stretches: Stretch[], ratio: string | null, report: JobTools["report"]) => {
      const draft = draftClip(input.file_bs_key, media.duration, stretches);
      const bytes = BMVideoProjectModel.encode(draft).finish();
      return renderDraft(bytes, formatOfClip(ratio, media), { ...tools, fileOf, report });
    };

    if (input.type === LongToShortType.NO_CLIPPING) {
      // Until its pictures begin, a film shows the first one. A part that ends before has none to take.
      const path =
        media.firstPicture < part.end
          ? await cutPart(film, media, part, tools)
          : await render([part], null, tools.report);
      return { films: [{ ...(await keep(path, input.title)), segments: [part] }] };
    }

    const moments = await readMoments(film, media, part, {
      ...tools,
      report: (share, step) => tools.report(LISTENING_SHARE * share, step),
    });
    const clips = chooseClips(input, moments);
    if (clips.length === 0) {
      throw new JobFailure(TaskErrorCode.NOTHING_FITS, "All of the film is left out");
    }
    tools.report(LISTENING_SHARE, "VIDEO_TRANSCODING");
    const films = [];
    for (const [index, spans] of clips.entries()) {
      const segments = spans.map(stretchOf);
      const report = (share: number) =>
        tools.report(LISTENING_SHARE + ((1 - LISTENING_SHARE) * (index + share)) / clips.length);
      const path = await render(segments, input.aspect_ratio, report);
      const { title, description } = describeClip(spans, index + 1, input.title);
      films.push({ ...(await keep(path, title, `clip-${index + 1}`)), description, segments });
    }
    return { films };
  }
  jobs.define("longToShort", work, { estimate });
}

/** Where the film may be cut: between sentences, or between scenes when nobody speaks. */
async function readMoments(
  path: string,
  media: MediaFacts,
  part: Stretch,
  tools: JobTools,
): Promise<Moment[]> {
  const film = { path, ...media };
  const words = media.hasSound ? await recogniseSpeech(film, tools, part) : [];
  if (words.length === 0) return cutScenes(await findPictureChanges(film, part, tools), part);
  if (!soundsLikeEnglish(words)) {
    throw new JobFailure(TaskErrorCode.SPEECH_UNSUPPORTED, "It doesn't sound like English");
  }
  return cutSpeech(words, part);
}
