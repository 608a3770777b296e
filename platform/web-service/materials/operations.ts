import { readMediaFacts } from "../media/media-facts.ts";
import type { Objects } from "../object-storage/objects.ts";
import { text } from "../operations/arguments.ts";
import type { Handlers } from "../operations/handler.ts";

export function materialOperations(objects: Objects): Handlers {
  return {
    async getMaterialDetail(call) {
      const key = text(call.sent.path, "path");
      const { path } = objects.fileOf(call.account().id, key);
      const { width, height } = await readMediaFacts(path);
      return { url: objects.addressOf(key, call.origin), width, height };
    },
  };
}
