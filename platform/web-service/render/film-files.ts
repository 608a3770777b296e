import { STORAGE_PATH } from "#app/contract";
import { webAddress } from "#draft";
import { Refusal } from "../http/refusal.ts";
import { STOCK_PATH, type Stock } from "../materials/stock/stock.ts";
import { BUCKET, type Objects } from "../object-storage/objects.ts";
import type { Projects } from "../projects/projects.ts";
import type { FileOf } from "./draft-files.ts";

/** Where films take what they show. */
export interface FilmFiles {
  objects: Objects;
  projects: Projects;
  stock: Stock;
}

/**
 * Gives the files that drafts of an account may show: its own and the stock. Only the path of an address
 * counts, since a draft outlives the port of the service, and nothing is ever fetched.
 */
export function filmFilesOf(account: string, { objects, projects, stock }: FilmFiles): FileOf {
  const storage = `/${STORAGE_PATH}/${BUCKET}/`;
  return async (address) => {
    const path = webAddress(address)?.pathname ?? address;
    if (path.startsWith(`/${STOCK_PATH}/`)) return stock.fileOf(path.slice(STOCK_PATH.length + 2));
    // A background picture is named by its key alone.
    const key = path.startsWith(storage) ? path.slice(storage.length) : path;
    try {
      return objects.fileOf(account, projects.originalOf(key)).path;
    } catch (error) {
      if (error instanceof Refusal) return undefined;
      throw error;
    }
  };
}
