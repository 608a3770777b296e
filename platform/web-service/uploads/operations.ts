import { z } from "zod";
import { BUCKET, type Objects } from "../object-storage/objects.ts";
import { type Handlers, taking, text } from "../operations/handler.ts";

/** More than anybody chooses at once. */
const MOST_FILES = 1000;

const filesForm = z.object({ files: z.array(z.object({ filename: text })).max(MOST_FILES) });

export function uploadOperations(objects: Objects) {
  return {
    getUploadKeys: taking(filesForm, ({ files }, call) => {
      const fileNames = files.map(({ filename }) => filename);
      const { businessId, keys } = objects.handOut(call.account().id, fileNames);
      return {
        keys: keys.map(({ key, fileName }) => ({ bucket: BUCKET, key, filename: fileName })),
        business_id: businessId,
      };
    }),

    uploadMaterialComplete: taking(z.object({ material_key: text }), (sent, call) => {
      const { material_key: key } = sent;
      objects.fileOf(call.account().id, key);
      return { url: objects.addressOf(key, call.origin) };
    }),
  } satisfies Partial<Handlers>;
}
