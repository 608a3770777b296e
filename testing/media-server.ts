import { once } from "node:events";
import { createReadStream } from "node:fs";
import { readFile, stat } from "node:fs/promises";
import { createServer, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { extname, join } from "node:path";
import { Readable } from "node:stream";
import { text } from "node:stream/consumers";
import type { Faults } from "./faults.ts";
import { makePlaylist } from "./hls-maker.ts";
import { type Line, Lines, pause } from "./lines.ts";
import { liveFlv } from "./live-flv.ts";
import { liveWindow, parseLivePath } from "./live-hls.ts";
import { makeClip } from "./media-maker.ts";
import { RtcRelay } from "./rtc-relay.ts";

const TYPES: Record<string, string> = {
  ".flv": "video/x-flv",
  ".jpg": "image/jpeg",
  ".json": "application/json",
  ".m3u8": "application/vnd.apple.mpegurl",
  ".m4a": "audio/mp4",
  ".m4s": "video/iso.segment",
  ".mp3": "audio/mpeg",
  ".mp4": "video/mp4",
  ".png": "image/png",
  ".ts": "video/mp2t",
  ".vtt": "text/vtt",
  ".wasm": "application/wasm",
  ".wav": "audio/wav",
};

/** "live-flv/film.flv" is that film on air. */
const LIVE_FLV = "live-flv/";

/** For a client on a busy machine to read what has been sent. */
const READING_MS = 1000;

export interface LoggedRequest {
  /** ms since 1970. */
  time: number;
  method: string;
  path: string;
  query: string;
  range?: string;
  /** The status of the answer and the bytes of its body that were sent. */
  status: number;
  sent: number;
}

export interface MediaServer {
  address: string;
  requests: LoggedRequest[];
  close(): Promise<void>;
}

/**
 * Serves the named test clips and the given files (a path on disk, or bytes) with byte ranges, on a
 * free loopback port. The path of a folder serves all that lies in it. A range is asked for by its
 * header, or by `start` and `end` in the query. Faults are asked for there too; see `Faults`.
 * "live-flv/" in front of an FLV film makes it a live stream, and playlists are also there as live
 * ones; see `liveFolder`. A line to it that breaks, or is slow, is a `NetworkLine`. "/clock" tells the
 * time as the streaming service does. "/requests" answers the request log, so that a test in a browser
 * can read it.
 */
export async function startMediaServer(
  files: Record<string, string | Uint8Array> = {},
): Promise<MediaServer> {
  const requests: LoggedRequest[] = [];
  const timesAsked = new Map<string, number>();
  const relay = new RtcRelay();
  const lines = new Lines();

  const server = createServer(async (request, response) => {
    const url = new URL(request.url ?? "/", "http://localhost");
    const path = decodeURIComponent(url.pathname.slice(1));
    for (const [name, value] of Object.entries(commonHeaders)) response.setHeader(name, value);
    if (path === "requests") {
      response.setHeader("Content-Type", "application/json").end(JSON.stringify(requests));
      return;
    }
    if (request.method === "OPTIONS") {
      response.writeHead(204).end();
      return;
    }
    if (path.startsWith("lines/")) {
      lines.change(path.slice("lines/".length), JSON.parse(await text(request)));
      response.end();
      return;
    }
    const line = lines.of(request.headers.host);
    if (line.state.isDown) {
      request.socket.destroy();
      return;
    }
    line.answers.add(response);
    response.once("close", () => line.answers.delete(response));
    if (path.startsWith("rtc/")) {
      await relay.handle(path, request, response);
      return;
    }

    const range = request.headers.range ?? rangeInQuery(url.searchParams);
    const entry: LoggedRequest = {
      time: Date.now(),
      method: request.method ?? "GET",
      path,
      query: url.search.slice(1),
      ...(range && { range }),
      status: 0,
      sent: 0,
    };
    requests.push(entry);
    // Who comes back may ask for another part of the same.
    const asker = `${path} ${url.searchParams.get("run") ?? url.search}`;
    const asked = (timesAsked.get(asker) ?? 0) + 1;
    timesAsked.set(asker, asked);
    const fault = (name: keyof Faults) => {
      const times = Number(url.searchParams.get("times") ?? Number.POSITIVE_INFINITY);
      const value = url.searchParams.get(name);
      return value === null || asked > times ? undefined : Number(value);
    };

    const breaks = { stall: fault("stall"), cut: fault("cut"), rate: fault("rate"), line };

    try {
      await pause(fault("delay") ?? 0);
      const status = fault("status") ?? line.state.status;
      if (status) {
        entry.status = status;
        response.writeHead(status).end();
        return;
      }
      if (path === "clock") {
        entry.status = 200;
        response.end(`${Date.now() / 1000},0`);
        return;
      }
      if (path.startsWith(LIVE_FLV)) {
        const film = await makeFile(path.slice(LIVE_FLV.length));
        const stream = Readable.from(liveFlv(film, url.searchParams));
        entry.status = 200;
        response.writeHead(200, { "Content-Type": "video/x-flv" });
        await send(stream, response, entry, breaks);
        return;
      }
      const { file: name, live } = parseLivePath(path);
      let file = findFile(files, name) ?? (await makeFile(name));
      if (live && typeof file === "string" && name.endsWith(".m3u8")) {
        const playlist = await readFile(file, "utf8");
        // The playlist of the levels is the same at any time.
        if (playlist.includes("#EXTINF"))
          file = Buffer.from(liveWindow(playlist, live, url.searchParams));
      }
      const size = typeof file === "string" ? (await stat(file)).size : file.byteLength;
      const part = fault("ignoreRanges") ? undefined : parseRange(range, size);
      response.setHeader("Content-Type", TYPES[extname(path)] ?? "application/octet-stream");
      if (part === "unsatisfiable") {
        entry.status = 416;
        response.writeHead(416, { "Content-Range": `bytes */${size}` }).end();
        return;
      }
      const { start, end } = part ?? { start: 0, end: size - 1 };
      entry.status = part ? 206 : 200;
      response.writeHead(entry.status, {
        "Content-Length": end - start + 1,
        ...(!fault("ignoreRanges") && { "Accept-Ranges": "bytes" }),
        ...(part && { "Content-Range": `bytes ${start}-${end}/${size}` }),
      });
      if (request.method === "HEAD" || size === 0) {
        response.end();
        return;
      }
      const body =
        typeof file === "string"
          ? createReadStream(file, { start, end })
          : Readable.from(pieces(file.subarray(start, end + 1)));
      await send(body, response, entry, breaks);
    } catch (error) {
      entry.status = 404;
      if (!response.headersSent) response.writeHead(404);
      response.end(String(error));
    }
  });

  server.listen(0, "127.0.0.1");
  await once(server, "listening");
  const { port } = server.address() as AddressInfo;
  return {
    address: `http://127.0.0.1:${port}/`,
    requests,
    async close() {
      server.closeAllConnections();
      server.close();
      await once(server, "close");
    },
  };
}

const commonHeaders = {
  "Access-Control-Allow-Origin": "*",
  "Access-Control-Allow-Headers": "*",
  "Access-Control-Expose-Headers": "Content-Length, Content-Range, ETag",
  // Scripts of other origins may read how long a request took, and how much it moved.
  "Timing-Allow-Origin": "*",
  "Cross-Origin-Resource-Policy": "cross-origin",
  "Cache-Control": "no-store",
};

function findFile(
  files: Record<string, string | Uint8Array>,
  path: string,
): string | Uint8Array | undefined {
  if (Object.hasOwn(files, path)) return files[path];
  const [name = "", ...rest] = path.split("/");
  const folder = Object.hasOwn(files, name) ? files[name] : undefined;
  return typeof folder === "string" ? join(folder, ...rest) : undefined;
}

/** A named clip, or a file of a named playlist. */
async function makeFile(path: string): Promise<string> {
  const [folder = "", ...rest] = path.split("/");
  return rest.length > 0 ? join(await makePlaylist(folder), ...rest) : makeClip(path);
}

/** Both ends belong to the part, as in the header. */
function rangeInQuery(query: URLSearchParams): string | undefined {
  const [start, end] = [query.get("start"), query.get("end")];
  return start === null && end === null ? undefined : `bytes=${start ?? 0}-${end ?? ""}`;
}

function parseRange(header: string | undefined, size: number) {
  const [, first = "", last = ""] = /^bytes=(\d*)-(\d*)$/.exec(header ?? "") ?? [];
  if (first === "" && last === "") return undefined;
  const start = first === "" ? Math.max(0, size - Number(last)) : Number(first);
  const end = first === "" || last === "" ? size - 1 : Math.min(Number(last), size - 1);
  return start > end ? "unsatisfiable" : { start, end };
}

function* pieces(bytes: Uint8Array) {
  for (let at = 0; at < bytes.byteLength; at += 65536) yield bytes.subarray(at, at + 65536);
}

async function send(
  body: Readable,
  response: ServerResponse,
  entry: LoggedRequest,
  { stall, cut, rate, line }: Pick<Faults, "stall" | "cut" | "rate"> & { line: Line },
) {
  const limit = Math.min(stall ?? Number.POSITIVE_INFINITY, cut ?? Number.POSITIVE_INFINITY);
  const started = Date.now();
  const closed = new Promise((resolve) => response.once("close", resolve));
  for await (const chunk of body) {
    if (response.destroyed) return;
    const bytes: Uint8Array = chunk.subarray(0, Math.max(0, limit - entry.sent));
    if (rate) await pause(Math.max(0, (entry.sent / rate) * 1000 - (Date.now() - started)));
    for (const piece of line.cut(bytes)) {
      await line.pass(piece.byteLength);
      if (response.destroyed) return;
      if (!response.write(piece)) await Promise.race([once(response, "drain"), closed]);
    }
    entry.sent += bytes.byteLength;
    if (entry.sent < limit) continue;
    if (cut !== undefined && cut <= limit) {
      // A browser drops what it hasn't read yet when the connection breaks.
      await pause(READING_MS);
      response.destroy();
    } else await closed; // Stalled: the client has to give up.
    return;
  }
  response.end();
}
