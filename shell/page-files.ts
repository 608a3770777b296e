import { readdir, readFile } from "node:fs/promises";
import { extname, join, relative } from "node:path";
import type { SiteRequest, SiteResponse } from "#shell/contract";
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
 * Answers requests below the address `application` with the built page in `folder`. A page address that
 * names no file gets the start page, whose router knows it.
 */
export async function servePageFiles(folder: string, application: string) {
  const pathOf = (name: string) => new URL(name, application).pathname;
  // All are read now: the next build takes them away, perhaps while the window is open.
  const files = new Map<string, { type: string; body: Uint8Array }>();
  for (const entry of await readdir(folder, { recursive: true, withFileTypes: true })) {
    if (!entry.isFile()) continue;
    const file = join(entry.parentPath, entry.name);
    const name = relative(folder, file).replaceAll("\\", "/");
    const type = contentTypes[extname(name)] ?? "application/octet-stream";
    files.set(pathOf(name), { type, body: await readFile(file) });
  }
  const startPage = files.get(pathOf("index.html"));
  if (!startPage) throw new Error(`There is no built page in ${folder}.`);

  return async ({ address, isPage }: SiteRequest): Promise<SiteResponse> => {
    const isStartPage = isPage && decideWindow(address, application) === "application";
    const file = files.get(new URL(address).pathname) ?? (isStartPage ? startPage : undefined);
    if (!file) return { status: 404, headers: rewriteHeaders(address, {}), body: new Uint8Array() };
    const headers = rewriteHeaders(address, {
      "Content-Type": file.type,
      // The build names what lies there by its content.
      "Cache-Control": address.startsWith(`${application}assets/`)
        ? "max-age=31536000"
        : "no-cache",
    });
    return { status: 200, headers, body: file.body };
  };
}
