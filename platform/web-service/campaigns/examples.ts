import type { CampaignExample, CampaignExamples } from "#app/contract";
import type { MakeFile, Stock } from "../materials/stock/stock.ts";
import { type Season, seasons } from "./seasons.ts";
import { writeCampaignFilm } from "./write-film.ts";

const filmFrame = { width: 960, height: 540 };
const pictureFrame = { width: 480, height: 270 };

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
    [film, (path, signal) => writeCampaignFilm(path, season, prompt, filmFrame, signal)],
    [picture, (path, signal) => writeCampaignFilm(path, season, prompt, pictureFrame, signal)],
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
