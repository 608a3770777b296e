import { extname } from "node:path";

const types = new Map([
  [".aac", "audio/aac"],
  [".css", "text/css; charset=utf-8"],
  [".flv", "video/x-flv"],
  [".gif", "image/gif"],
  [".html", "text/html; charset=utf-8"],
  [".jpeg", "image/jpeg"],
  [".jpg", "image/jpeg"],
  [".js", "text/javascript; charset=utf-8"],
  [".json", "application/json"],
  [".m3u8", "application/vnd.apple.mpegurl"],
  [".m4a", "audio/mp4"],
  [".mov", "video/quicktime"],
  [".mp3", "audio/mpeg"],
  [".mp4", "video/mp4"],
  [".otf", "font/otf"],
  [".png", "image/png"],
  [".srt", "text/plain; charset=utf-8"],
  [".svg", "image/svg+xml"],
  [".ts", "video/mp2t"],
  [".ttf", "font/ttf"],
  [".txt", "text/plain; charset=utf-8"],
  [".wasm", "application/wasm"],
  [".wav", "audio/wav"],
  [".webm", "video/webm"],
  [".webp", "image/webp"],
  [".woff2", "font/woff2"],
]);

export function contentTypeOf(fileName: string): string {
  return types.get(extname(fileName).toLowerCase()) ?? "application/octet-stream";
}
