import type { IncomingMessage, ServerResponse } from "node:http";
import { readText } from "../http/body.ts";
import type { OwnPages } from "../http/cross-origin.ts";
import { escapeMarkup } from "../http/escape-markup.ts";
import { Refusal } from "../http/refusal.ts";
import { send, sendPage } from "../http/send.ts";
import { page } from "../pages/layout.ts";
import { googleClientScript } from "./google-client-script.ts";
import type { OneTimeCodes, Provider } from "./one-time-codes.ts";

interface ConsentPage {
  provider: Provider;
  /** As the user knows the provider. */
  name: string;
  /** Query value that holds the application's id. */
  clientId: string;
}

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
    send(response, 200, "text/plain; charset=utf-8", codes.issue("Google"));
    return true;
  }

  const consent = consentPages.get(url.pathname);
  if (!consent) return false;
  if (request.method === "POST") {
    const form = new URLSearchParams(await readText(request));
    const address = readRedirect(form, ownPages);
    response.writeHead(303, { Location: answerAddress(address, consent, form, codes) }).end();
  } else {
    readRedirect(url.searchParams, ownPages);
    sendPage(response, consentForm(consent, url.searchParams));
  }
  return true;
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
  codes: OneTimeCodes,
): string {
  const back = new URL(address);
  if (form.get("answer") === "allow") {
    const clientId = form.get(consent.clientId) ?? "";
    back.searchParams.set("code", codes.issue(consent.provider, { clientId, address }));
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
