import { z } from "zod";
import type { LinkVideo } from "#app/contract";
import type { Objects } from "../object-storage/objects.ts";
import { type Handlers, taking, text } from "../operations/handler.ts";
import { importFilm } from "./import-film.ts";

/** Says that a link leads to no film. */
const nothing: LinkVideo = { file_id: "", file_bs_key: "", title: "", duration: 0 };

export function linkImportOperations(objects: Objects, trusted?: ReadonlySet<string>) {
  return {
    urlVideoUpload: taking(z.object({ url: text }), ({ url }, call) => {
      const owner = { account: call.account().id, objects, origin: call.origin, trusted };
      return importFilm(url, owner).catch((error) => {
        console.warn("A link was not imported", error);
        return nothing;
      });
    }),
  } satisfies Partial<Handlers>;
}
