import type { IncomingMessage, ServerResponse } from "node:http";
import { text } from "node:stream/consumers";

/**
 * Brings those who watch a stream together with the page that publishes it. A viewer posts an offer to
 * "rtc/NAME.sdp", which is answered when the publisher has fetched it from "rtc/NAME/offer" and has
 * posted the answer to "rtc/NAME/answer".
 */
export class RtcRelay {
  private readonly viewers = new Map<string, { offer: string; response: ServerResponse }>();
  private readonly asked = new Map<string, ServerResponse>();

  async handle(path: string, request: IncomingMessage, response: ServerResponse): Promise<void> {
    const [, name = "", step] = /^rtc\/([^/.]+)(?:\/(offer|answer)|\.sdp)$/.exec(path) ?? [];
    response.setHeader("Content-Type", "application/json");
    if (step === "answer") {
      this.asked.get(name)?.end(await text(request));
      response.end();
    } else if (step === "offer") {
      const viewer = this.viewers.get(name);
      this.viewers.delete(name);
      if (viewer) this.asked.set(name, viewer.response);
      response.writeHead(viewer ? 200 : 204).end(viewer?.offer);
    } else this.viewers.set(name, { offer: await text(request), response });
  }
}
