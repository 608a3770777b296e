import { type LongToShortExample, LongToShortType } from "#app/contract";
import type { Assets } from "../assets/assets.ts";
import { describeFilm } from "../assets/describe-result.ts";
import { Refusal } from "../http/refusal.ts";
import { inJobStatus } from "../jobs/job-status.ts";
import type { Jobs } from "../jobs/jobs.ts";
import { STOCK_PATH } from "../materials/stock/stock.ts";
import { type Handlers, taking } from "../operations/handler.ts";
import { type FilmFiles, filmFilesOf } from "../render/film-files.ts";
import { longFilms } from "../samples/long-films.ts";
import { nameOfLongFilm } from "../samples/sample-files.ts";
import { longToShortForm } from "./request.ts";
import { rawClipOptions, scenes, storyLineStyles } from "./resources.ts";

export function longToShortOperations(jobs: Jobs, assets: Assets, files: FilmFiles) {
  const { objects, stock } = files;

  function describeExamples(language: string, origin: string): LongToShortExample[] {
    return longFilms.map(({ id, titles, sceneId }) => ({
      id,
      url: stock.addressOf(nameOfLongFilm(id), origin),
      title: titles[language],
      file_bs_key: `/${STOCK_PATH}/${nameOfLongFilm(id)}`,
      scene_id: sceneId,
    }));
  }

  return {
    getLongToShortResources({ origin }) {
      const languages = ["en", "zh", "pt-BR"];
      return {
        scenes: scenes.map(({ id, name }) => ({ id, name })),
        story_line_styles: storyLineStyles.map(({ id, name, struct }) => ({ id, name, struct })),
        raw_clip_options: rawClipOptions.map(({ id, key }) => ({ id, key })),
        examples: Object.fromEntries(
          languages.map((language) => [language, describeExamples(language, origin)]),
        ),
      };
    },

    submitLongToShort: taking(longToShortForm, async (request, call) => {
      const account = call.account().id;
      if (!(await filmFilesOf(account, files)(request.file_bs_key))) {
        throw new Refusal("NOT_FOUND", "The film was not uploaded", 404);
      }
      const task_id = jobs.start("longToShort", account, request);
      assets.add({ task_id, account, type: request.type, name: request.title });
      return { file_id: task_id };
    }),

    getLongToShortStatus(call) {
      const asset = assets.get(call.account().id, call.path.jobId);
      const progress = assets.progressOf(asset);
      const { status, ...times } = inJobStatus(progress);
      if (status !== "COMPLETED") return { status, ...times };
      const type = Object.values(LongToShortType).find((known) => known === asset?.type);
      if (!type) throw new Refusal("NOT_FOUND", "That is no job of this kind", 404);
      const addressOf = (key: string) => objects.addressOf(key, call.origin);
      const films = progress.result?.films ?? [];
      return {
        status,
        ...times,
        type,
        clip_results: films.map((film) => describeFilm(film, addressOf)),
      };
    },
  } satisfies Partial<Handlers>;
}
