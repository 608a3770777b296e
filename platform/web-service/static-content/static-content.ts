import type { IncomingMessage, ServerResponse } from "node:http";
import { join, sep } from "node:path";
import type { OwnPages } from "../http/cross-origin.ts";
import { type Listener, listen } from "../http/listen.ts";
import { Refusal } from "../http/refusal.ts";
import { sendJson } from "../http/send.ts";
import { describeFile, sendFile } from "../http/send-file.ts";

/** Serves the files of a folder, and nothing beside it, on an origin of their own. */
export function serveStaticContent(
  port: number,
  folder: string,
  ownPages?: OwnPages,
): Promise<Listener> {
  return listen(port, answer, ownPages);

  async function answer(request: IncomingMessage, response: ServerResponse, url: URL) {
    if (request.method !== "GET" && request.method !== "HEAD") {
      throw new Refusal("ARGUMENT_INVALID", "Static content can only be read", 405);
    }
    const file = await describeFile(pathInside(folder, url.pathname));
    if (!file && isTextPack(url.pathname)) return sendJson(response, 200, emptyPack);
    if (!file) throw new Refusal("NOT_FOUND", "There is no such file", 404);
    await sendFile(request, response, file);
  }
}

/** Not every language has newer texts, and each missing file is an error on the console of every page. */
const emptyPack = { language: [], textList: [] };
const isTextPack = (path: string) => /^\/texts\/.+\.json$/.test(path);

function pathInside(folder: string, address: string): string {
  try {
    const path = join(folder, decodeURIComponent(address));
    if (path.startsWith(folder + sep)) return path;
  } catch {
    // Malformed escapes name no file either.
  }
  throw new Refusal("NOT_FOUND", "There is no such file", 404);
}
