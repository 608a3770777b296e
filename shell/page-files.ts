import { readdir, readFile } from "node:fs/promises";
import { extname, join, relative } from "node:path";
import type { SiteRequest, SiteResponse } from "#platform/web-view";
import { decideWindow, rewriteHeaders } from "./policy.ts";

const contentTypes: Record<string, string> = {
  ".css": "text/css; charset=utf-8",
  ".gif": "image/gif",
  ".html": "text/html; charset=utf-8",
  ".ico": "image/x-icon",
  ".jpg": "image/jpeg",
  ".js": "text/javascript; charset=utf-8",
  ".json": "application/json",
  ".map": "application/json",
  ".mp3": "audio/mpeg",
  ".mp4": "video/mp4",
  ".otf": "font/otf",
  ".png": "image/png",
  ".svg": "image/svg+xml",
  ".ttf": "font/ttf",
  ".txt": "text/plain; charset=utf-8",
  ".wasm": "application/wasm",
  ".webm": "video/webm",
  ".webp": "image/webp",
  ".woff": "font/woff",
  ".woff2": "font/woff2",
};

/**
 * Answers requests below the address `application` from the folder of the built page. A page address
 * that names no file gets the start page, whose router knows it.
 */
export async function servePageFiles(folder: string, application: string) {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const files = new Map<string, string>();
  for (const entry of entries) {
    if (!entry.isFile()) continue;
    const file = join(entry.parentPath, entry.name);
    const name = relative(folder, file).replaceAll("\\", "/");
    files.set(new URL(name, application).pathname, file);
  }

  return async ({ address, isPage }: SiteRequest): Promise<SiteResponse> => {
    const isStartPage = isPage && decideWindow(address, application) === "application";
    const file =
      files.get(new URL(address).pathname) ??
      (isStartPage ? join(folder, "index.html") : undefined);
    if (!file) return { status: 404, headers: rewriteHeaders(address, {}), body: new Uint8Array() };

    const type = contentTypes[extname(file)] ?? "application/octet-stream";
    const headers = rewriteHeaders(address, { "Content-Type": type });
    return { status: 200, headers, body: await readFile(file) };
  };
}
