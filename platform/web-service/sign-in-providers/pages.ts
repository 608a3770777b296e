import { randomBytes } from "node:crypto";
import type { IncomingMessage, ServerResponse } from "node:http";
import { readText } from "../http/body.ts";
import type { OwnPages } from "../http/cross-origin.ts";
import { escapeMarkup } from "../http/escape-markup.ts";
import { Refusal } from "../http/refusal.ts";
import { send, sendPage } from "../http/send.ts";
import { page } from "../pages/layout.ts";
import { googleClientScript } from "./google-client-script.ts";
import type { OneTimeCodes, Provider, Redirect } from "./one-time-codes.ts";

interface ConsentPage {
  provider: Provider;
  /** As the user knows the provider. */
  name: string;
  /** Query value that holds the application's id. */
  clientId: string;
}

const VISITOR = "visitor";

const consentPages = new Map<string, ConsentPage>([
  ["/sign-in/google", { provider: "Google", name: "Google", clientId: "client_id" }],
  ["/connect/qrconnect", { provider: "Weixin", name: "WeChat", clientId: "appid" }],
]);

/**
 * The pages of Google and WeChat that a sign-in leaves for, as far as the application sees them.
 * Answers false for any other address.
 */
export async function answerProviderPage(
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
  codes: OneTimeCodes,
  ownPages: OwnPages,
): Promise<boolean> {
  const call = `${request.method} ${url.pathname}`;
  if (call === "GET /sign-in/google/client.js") {
    send(response, 200, "text/javascript; charset=utf-8", googleClientScript(url.origin));
    return true;
  }
  if (call === "POST /sign-in/google/credential") {
    const visitor = await readText(request);
    if (visitor.length < 32) throw new Refusal("ARGUMENT_INVALID", "The visitor is unknown");
    send(response, 200, "text/plain; charset=utf-8", codes.issue("Google", visitor));
    return true;
  }

  const consent = consentPages.get(url.pathname);
  if (!consent) return false;
  if (request.method === "POST") {
    const form = new URLSearchParams(await readText(request));
    const address = readRedirect(form, ownPages);
    const visitor = visitorOf(request);
    if (!visitor) throw new Refusal("ARGUMENT_INVALID", "This page needs a cookie of its own");
    const back = answerAddress(address, consent, form, (redirect) =>
      codes.issue(consent.provider, visitor, redirect),
    );
    response.writeHead(303, { Location: back }).end();
  } else {
    readRedirect(url.searchParams, ownPages);
    const visitor = visitorOf(request) ?? randomBytes(32).toString("base64url");
    response.setHeader(
      "Set-Cookie",
      `${VISITOR}=${visitor}; Path=/; Max-Age=${400 * 24 * 60 * 60}; HttpOnly; SameSite=Lax`,
    );
    sendPage(response, consentForm(consent, url.searchParams));
  }
  return true;
}

/** The secret by which the page knows the browser's user, as the real one does by its own sign-in. */
function visitorOf({ headers }: IncomingMessage): string | undefined {
  return new RegExp(`(?:^|; )${VISITOR}=([\\w-]{43})(?:;|$)`).exec(headers.cookie ?? "")?.[1];
}

function consentForm({ name, clientId }: ConsentPage, query: URLSearchParams): string {
  const kept = ["redirect_uri", "state", clientId].map(
    (field) =>
      `<input type="hidden" name="${field}" value="${escapeMarkup(query.get(field) ?? "")}">`,
  );
  return page(
    `Sign in with ${name}`,
    `<p>Lumora would like to know your name. This page stands in for ${name} on this computer.</p>
<form method="post">
${kept.join("\n")}
<button class="primary" name="answer" value="allow">Allow</button>
<button name="answer" value="refuse">Cancel</button>
</form>`,
  );
}

/** Back to the application: with a code and its state, or after a refusal with the state alone. */
function answerAddress(
  address: string,
  consent: ConsentPage,
  form: URLSearchParams,
  issueCode: (redirect: Redirect) => string,
): string {
  const back = new URL(address);
  if (form.get("answer") === "allow") {
    const clientId = form.get(consent.clientId) ?? "";
    back.searchParams.set("code", issueCode({ clientId, address }));
  }
  back.searchParams.set("state", form.get("state") ?? "");
  return back.href;
}

/** Whoever gets the code can sign in with it, so it goes to the application alone. */
function readRedirect(query: URLSearchParams, ownPages: OwnPages): string {
  const address = query.get("redirect_uri") ?? "";
  if (!URL.canParse(address) || !ownPages.include(new URL(address).origin)) {
    throw new Refusal("ARGUMENT_INVALID", "The return address isn't one of the application");
  }
  return address;
}
