import type { CDPSession } from "playwright-core";

/** Sends requests for some addresses elsewhere: each gets the address that stands in for it. */
export async function redirectToStandIns(session: CDPSession, standIns: Record<string, string>) {
  session.on("Fetch.requestPaused", ({ requestId, request }) => {
    const [address = ""] = request.url.split("?");
    session
      .send("Fetch.continueRequest", { requestId, url: standIns[address] })
      // The page has gone on, and nobody waits for the answer any more.
      .catch(() => {});
  });
  const patterns = Object.keys(standIns).map((address) => ({ urlPattern: `${address}*` }));
  await session.send("Fetch.enable", { patterns });
}
