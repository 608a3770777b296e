import { copyFile } from "node:fs/promises";
import { fontFileOf, fonts } from "./fonts.ts";
import type { MakeFile } from "./stock.ts";

/** Every file of the stock by its name. */
export const stockFiles: ReadonlyMap<string, MakeFile> = new Map([
  ...fonts.map(({ id }): [string, MakeFile] => [
    `fonts/${id}.woff2`,
    async (path) => copyFile(fontFileOf(id) ?? "", path),
  ]),
]);
