import { bucket, type Objects } from "../object-storage/objects.ts";
import { list, record, text } from "../operations/arguments.ts";
import type { Handlers } from "../operations/handler.ts";

export function uploadOperations(objects: Objects): Handlers {
  return {
    getUploadKeys(call) {
      const fileNames = list(call.sent.files, "files").map((file) =>
        text(record(file, "files").filename, "filename"),
      );
      const { businessId, keys } = objects.handOut(call.account().id, fileNames);
      return {
        keys: keys.map(({ key, fileName }) => ({ bucket, key, filename: fileName })),
        business_id: businessId,
      };
    },

    uploadMaterialComplete(call) {
      const key = text(call.sent.material_key, "material_key");
      objects.fileOf(call.account().id, key);
      return { url: objects.addressOf(key, call.origin) };
    },
  };
}
