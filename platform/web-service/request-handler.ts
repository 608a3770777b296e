/*
 * Builds the one function that answers HTTP requests by trying the areas in turn, where the first
 * that fits ends the search. Storage and operations look up the account behind the bearer token
 * and ask the gate, if there is one, before they go on. Operations also need the router, which
 * tells how the body is read and who answers.
 */
import type { IncomingMessage, ServerResponse } from "node:http";
import { STORAGE_PATH } from "#app/contract";
import type { Account, Accounts } from "./accounts/accounts.ts";
import type { Tokens } from "./accounts/tokens.ts";
import type { Asked, Gate } from "./gate.ts";
import type { OwnPages } from "./http/cross-origin.ts";
import { LargeRequests } from "./http/large-requests.ts";
import type { RequestHandler } from "./http/listen.ts";
import { sendPage } from "./http/send.ts";
import type { LogCollector } from "./log-collector/log-collector.ts";
import { STOCK_PATH, type Stock } from "./materials/stock/stock.ts";
import { refusingInXml, type StorageProtocol } from "./object-storage/protocol.ts";
import type { Router } from "./operations/router.ts";
import { documents } from "./pages/documents.ts";
import type { OneTimeCodes } from "./sign-in-providers/one-time-codes.ts";
import { answerProviderPage } from "./sign-in-providers/pages.ts";

interface Areas {
  accounts: Accounts;
  tokens: Tokens;
  logCollector: LogCollector;
  storage: StorageProtocol;
  stock: Stock;
  codes: OneTimeCodes;
  ownPages: OwnPages;
  router: Router;
  /** For short-lived files. */
  folder: string;
  gate?: Gate;
}

/** Finds who answers a request: telemetry, object storage, stock files, pages, and last the operations. */
export function createRequestHandler(areas: Areas): RequestHandler {
  const { accounts, tokens, logCollector, storage, stock, codes, ownPages, router, gate } = areas;
  const largeRequests = new LargeRequests(areas.folder);

  // Looks the account up anew at each call, so two calls for the same request can differ when the
  // account changed in between.
  function signedIn(request: IncomingMessage): Account | undefined {
    const [, token = ""] = /^Bearer (\S+)$/i.exec(request.headers.authorization ?? "") ?? [];
    return accounts.get(tokens.accountOf(token) ?? "");
  }

  function describe(request: IncomingMessage, url: URL, account: Account | undefined) {
    return {
      method: request.method ?? "",
      path: url.pathname + url.search,
      signedIn: account !== undefined,
    } satisfies Partial<Asked>;
  }

  async function answerOperation(request: IncomingMessage, response: ServerResponse, url: URL) {
    const account = signedIn(request);
    const { name, isLarge, limit, read, answer } = router.find(request, url, account);
    // Runs once the body is there, because the gate is shown what was sent. If admit throws,
    // answer isn't reached.
    const answerSent = async (sent: unknown) => {
      await gate?.admit({ operation: name, ...describe(request, url, account), sent });
      // Read again: another request may have changed the account while this one was still coming in.
      await answer(response, sent, signedIn(request));
    };
    // A large body is left to largeRequests, which gets the limit and calls back with what came
    // in. Others are read here first.
    if (isLarge) await largeRequests.answer(request, limit, answerSent);
    else await answerSent(await read());
  }

  return async (request, response, url) => {
    // True means that the response is taken care of, so nothing after this may write to it.
    if (await logCollector.answer(request, response, url)) return;

    const storagePath = `/${STORAGE_PATH}`;
    // The slash at the end keeps out paths that merely begin with the same letters.
    if (url.pathname.startsWith(`${storagePath}/`)) {
      const account = signedIn(request);
      // The gate is asked inside the callback, so that its refusal too passes through
      // refusingInXml.
      return refusingInXml(response, async () => {
        await gate?.admit({ operation: "upload", ...describe(request, url, account) });
        // The slash stays, so the storage gets "/a/b.mp4". The stock below gets its names without
        // one, as in "videos/lake-day.mp4".
        const path = url.pathname.slice(storagePath.length);
        await storage.handle(request, response, path, url.searchParams, account?.id);
      });
    }

    const stockPath = `/${STOCK_PATH}/`;
    if (url.pathname.startsWith(stockPath)) {
      return stock.serve(request, response, url.pathname.slice(stockPath.length));
    }

    // Another method on the path of a page falls through to the areas below.
    const document = request.method === "GET" ? documents.get(url.pathname) : undefined;
    if (document) return sendPage(response, document);
    if (await answerProviderPage(request, response, url, codes, ownPages)) return;

    await answerOperation(request, response, url);
  };
}
