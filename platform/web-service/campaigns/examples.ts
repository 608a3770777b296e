import { writeFile } from "node:fs/promises";
import type { CampaignExample, CampaignExamples } from "#app/contract";
import type { MakeFile, Stock } from "../materials/stock/stock.ts";
import { takePicture } from "../media/media-facts.ts";
import { type Season, seasons } from "./seasons.ts";
import { writeCampaignFilm } from "./write-film.ts";

const frame = { width: 1280, height: 720 };

const files = Object.values(seasons).flatMap((season) =>
  season.examples.flatMap((prompts, index) =>
    Object.entries(prompts).map(([language, prompt]) => {
      const name = nameOf(season, index, language);
      return { season, prompt, film: `${name}.mp4`, picture: `${name}.jpg` };
    }),
  ),
);

function nameOf({ list }: Season, index: number, language: string): string {
  return `campaigns/${list}-${index + 1}-${language}`;
}

/** The examples as files of the stock. */
export const campaignFiles: ReadonlyMap<string, MakeFile> = new Map(
  files.flatMap(({ season, prompt, film, picture }): [string, MakeFile][] => [
    [film, (path, signal) => writeCampaignFilm(path, season, prompt, frame, signal)],
    [
      picture,
      async (path, _, stock) => {
        const source = await stock.fileOf(film);
        if (source) await writeFile(path, await takePicture(source, 2));
      },
    ],
  ]),
);

export function describeExamples(stock: Stock, origin: string): CampaignExamples {
  const describe = (season: Season): CampaignExample[] =>
    season.examples.map((prompts, index) =>
      Object.fromEntries(
        Object.entries(prompts).flatMap(([language, prompt]) => {
          const address = stock.addressOf(nameOf(season, index, language), origin);
          return [
            [`prompt_${language}`, prompt],
            [`thumbnail_url_${language}`, `${address}.jpg`],
            [`result_url_${language}`, `${address}.mp4`],
          ];
        }),
      ),
    );
  return {
    spring_festival: describe(seasons.CNY),
    valentine: describe(seasons.VALENTINE),
  };
}
