import { extname } from "node:path";

const types = new Map([
  [".aac", "audio/aac"],
  [".avi", "video/x-msvideo"],
  [".bmp", "image/bmp"],
  [".css", "text/css; charset=utf-8"],
  [".flac", "audio/flac"],
  [".flv", "video/x-flv"],
  [".gif", "image/gif"],
  [".html", "text/html; charset=utf-8"],
  [".jpeg", "image/jpeg"],
  [".jpg", "image/jpeg"],
  [".js", "text/javascript; charset=utf-8"],
  [".json", "application/json"],
  [".m3u8", "application/vnd.apple.mpegurl"],
  [".m4a", "audio/mp4"],
  [".m4v", "video/mp4"],
  [".mkv", "video/x-matroska"],
  [".mov", "video/quicktime"],
  [".mp3", "audio/mpeg"],
  [".mp4", "video/mp4"],
  [".mpg", "video/mpeg"],
  [".ogg", "audio/ogg"],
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

/** Whether a browser may open the file as it is. Any other, also a drawing, could be a page with scripts. */
export function isHarmless(type: string): boolean {
  return /^(audio|image|video)\/(?!svg)|^text\/plain/.test(type);
}

export function contentTypeOf(fileName: string): string {
  return types.get(extname(fileName).toLowerCase()) ?? "application/octet-stream";
}
