import type { IncomingMessage, ServerResponse } from "node:http";
import { type OperationName, operations, type PathValues } from "#app/contract";
import type { Account } from "../accounts/accounts.ts";
import { parseJson, readText, USUAL_SIZE } from "../http/body.ts";
import { Refusal } from "../http/refusal.ts";
import { sendJson } from "../http/send.ts";
import { sendEvents } from "../http/send-events.ts";
import type { Handler, Handlers } from "./handler.ts";

interface RoutedRequest {
  name: OperationName;
  /** It may take many times the memory of others. */
  isLarge: boolean;
  /** Of its body, in bytes. */
  limit: number;
  /** What was sent with one that isn't large. */
  read(): Promise<unknown>;
  answer(response: ServerResponse, sent: unknown, account: Account | undefined): Promise<void>;
}

type Route = (
  request: IncomingMessage,
  url: URL,
  account: Account | undefined,
) => RoutedRequest | undefined;

/** In bytes. Only with a project comes a whole draft, and this is above the largest. */
const largestRequests: Partial<Record<OperationName, number>> = { saveProject: 64 * 1024 * 1024 };

/** Finds the operation that a request asks for, by the table that the application uses too. */
export class Router {
  private readonly routes: Route[];

  constructor(handlers: Partial<Handlers>) {
    this.routes = Object.keys(operations)
      .filter((name): name is OperationName => name in handlers)
      .map((name) => routeTo(name, handlers));
  }

  /** Refuses a request that its sender may not make, before anything of it is read. */
  find(request: IncomingMessage, url: URL, account: Account | undefined): RoutedRequest {
    for (const route of this.routes) {
      const routed = route(request, url, account);
      if (routed) return routed;
    }
    throw new Refusal("NOT_FOUND", "There is no such operation", 404);
  }
}

function routeTo<Name extends OperationName>(name: Name, handlers: Partial<Handlers>): Route {
  const { method, path: template, access, answer } = operations[name];
  const handler: Handler<Name> | undefined = handlers[name];
  const pattern = new RegExp(`^/${template.replace(/:(\w+)/g, "(?<$1>[^/]+)")}$`);

  return (request, url, account) => {
    const match = request.method === method ? pattern.exec(url.pathname) : null;
    if (!match) return undefined;
    const path = decodeValues(match.groups ?? {});
    if (access === "account") signedIn(account);
    const limit = largestRequests[name] ?? USUAL_SIZE;
    // Without a length it counts as long, too.
    const isShort = Number(request.headers["content-length"]) <= USUAL_SIZE;
    return {
      name,
      isLarge: limit > USUAL_SIZE && !isShort,
      limit,
      async read() {
        return method === "GET"
          ? Object.fromEntries(url.searchParams)
          : await parseJson(await readText(request));
      },
      async answer(response, sent, account) {
        if (access === "account") signedIn(account);
        if (!isComplete<Name>(path, template)) throw new Error(`${template} misses a value`);
        const answered = await handler?.(
          { path, account: () => signedIn(account), origin: url.origin },
          sent,
        );
        if (answer === "json") sendJson(response, 200, answered);
        else if (isStream(answered)) await sendEvents(response, answered);
        else throw new Error(`"${name}" has to answer a stream`);
      },
    };
  };
}

function signedIn(account: Account | undefined): Account {
  if (account) return account;
  throw new Refusal("TOKEN_INVALID", "Please sign in again", 401);
}

function decodeValues(groups: Record<string, string>): Record<string, string> {
  try {
    return Object.fromEntries(
      Object.entries(groups).map(([name, value]) => [name, decodeURIComponent(value)]),
    );
  } catch {
    throw new Refusal("ARGUMENT_INVALID", "The address is unreadable");
  }
}

function isComplete<Name extends OperationName>(
  values: object,
  template: string,
): values is PathValues<Name> {
  return [...template.matchAll(/:(\w+)/g)].every(([, name = ""]) => name in values);
}

function isStream(answered: unknown): answered is AsyncIterable<unknown> {
  return typeof answered === "object" && answered !== null && Symbol.asyncIterator in answered;
}
