import type { IncomingMessage, ServerResponse } from "node:http";
import { join } from "node:path";
import { readText } from "../http/body.ts";
import { send, sendJson } from "../http/send.ts";
import { judgePackage, type LogChannel } from "./judge-package.ts";
import { PackageLog } from "./package-log.ts";

const channels = new Map<string, LogChannel>([
  ["/rest/wd/common/log/collect/misc2", "protocol 3"],
  ["/rest/kd/log/collect", "protocol 2"],
  ["/rest/wd/common/log/collect/vantrel", "monitor"],
]);
const WHITE_USER_PATH = "/dp/platform/da/vantrel/api/uid/";

interface ReceivedPackage {
  time: string;
  channel: LogChannel;
  /** "no-cors" tells a beacon. */
  "sec-fetch-mode"?: string | string[];
  /** As it was sent. */
  body: string;
}

interface WhiteUsers {
  users?: readonly string[];
  token?: string;
}

/** Takes the page's telemetry in place of the maker's log collectors. */
export class LogCollector {
  private readonly log: PackageLog;
  private readonly captures: PackageLog;

  constructor(
    folder: string,
    private readonly whiteUsers: WhiteUsers = {},
  ) {
    this.log = new PackageLog(join(folder, "packages.jsonl"));
    this.captures = new PackageLog(join(folder, "captures.jsonl"));
  }

  /** Answers whether the request was meant for it. */
  async answer(request: IncomingMessage, response: ServerResponse, url: URL): Promise<boolean> {
    const { pathname, searchParams } = url;
    const channel = channels.get(pathname);
    if (request.method === "POST" && channel) {
      await this.receive(request, response, channel, searchParams);
    } else if (request.method === "GET" && pathname.startsWith(WHITE_USER_PATH)) {
      const { token, users = [] } = this.whiteUsers;
      const isKnown = token !== undefined && pathname === WHITE_USER_PATH + token;
      const data = users.includes(searchParams.get("uid") ?? "");
      sendJson(response, 200, isKnown ? { code: 0, data } : { code: 1 });
    } else if (/^\/rest\/[^/]+(\/|$)/.test(pathname)) {
      if (request.method === "POST")
        await this.captures.add(describe(request, "capture", await readText(request)));
      send(response, 200, "text/plain", "");
    } else {
      return false;
    }
    return true;
  }

  private async receive(
    request: IncomingMessage,
    response: ServerResponse,
    channel: LogChannel,
    query: URLSearchParams,
  ): Promise<void> {
    const body = await readText(request);
    const fault = judgePackage(channel, query, body);
    if (!fault) await this.log.add(describe(request, channel, body));
    sendJson(response, 200, fault ? { result: 2, error_msg: fault } : { result: 1 });
  }
}

function describe(request: IncomingMessage, channel: LogChannel, body: string): ReceivedPackage {
  const mode = request.headers["sec-fetch-mode"];
  return { time: new Date().toISOString(), channel, "sec-fetch-mode": mode, body };
}
