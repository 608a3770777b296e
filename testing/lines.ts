import type { ServerResponse } from "node:http";
import { setTimeout as wait } from "node:timers/promises";

/** How a line is from now on. Without any of these it is as good as the machine. */
export interface LineState {
  /** Whatever it carries breaks off, and nothing gets through. */
  isDown?: boolean;
  /** Nothing gets through, and no connection breaks off. */
  isSilent?: boolean;
  /** The answer to every new request. */
  status?: number;
  /** Bytes a second, for all that it carries. */
  rate?: number;
}

/** The host name of a line ends so: browsers find every such host on their own machine. */
const DOMAIN = ".localhost";

/** Waits, but keeps no process alive for the rest of an answer that nobody reads any more. */
export const pause = (ms: number) => wait(ms, undefined, { ref: false });

/** What a slow line lets through comes in so many pieces a second. */
const PIECES = 8;

/** The server's end of a line. */
export class Line {
  state: LineState = {};
  readonly answers = new Set<ServerResponse>();
  /** When all that was sent so far has passed. */
  private freeAt = 0;

  *cut(bytes: Uint8Array): Generator<Uint8Array> {
    const { rate = Number.POSITIVE_INFINITY } = this.state;
    const size = Math.ceil(Math.min(rate / PIECES, bytes.byteLength));
    for (let at = 0; at < bytes.byteLength; at += size) yield bytes.subarray(at, at + size);
  }

  /** Answers when so many bytes have passed. */
  async pass(size: number): Promise<void> {
    while (this.state.isSilent) await pause(1000 / PIECES);
    const { rate } = this.state;
    if (!rate) return;
    this.freeAt = Math.max(this.freeAt, Date.now()) + (1000 * size) / rate;
    const ms = this.freeAt - Date.now();
    await pause(ms);
  }
}

/** The lines to one server, by the names that their users gave them. */
export class Lines {
  private readonly lines = new Map<string, Line>();

  /** The line by which a request has come. */
  of(host = ""): Line {
    const [name = ""] = host.split(":");
    return this.get(name.endsWith(DOMAIN) ? name.slice(0, -DOMAIN.length) : "");
  }

  change(name: string, state: LineState): void {
    const line = this.get(name);
    line.state = state;
    if (!state.isDown) return;
    for (const answer of line.answers) answer.destroy();
    line.answers.clear();
  }

  private get(name: string): Line {
    const line = this.lines.get(name) ?? new Line();
    this.lines.set(name, line);
    return line;
  }
}
