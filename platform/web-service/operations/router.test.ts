import { expect, test } from "vitest";
import type { ExportTaskMessage } from "#app/contract";
import { listen } from "../http/listen.ts";
import { Router } from "./router.ts";

const account = { id: "1", email: "", nickname: "", identities: [], preferences: {} };
const message: ExportTaskMessage = {
  status: "PROGRESSING",
  task_id: "a",
  file_name: "film",
  format: "mp4",
  eta_init: 2,
  eta: 1,
};

test("an operation streams its messages until the page leaves, one without a handler is refused", async () => {
  let stopped = false;
  async function* exportMessages(projectId: string) {
    try {
      for (;;) {
        yield { ...message, task_id: projectId };
        await new Promise((resolve) => setTimeout(resolve, 5));
      }
    } finally {
      stopped = true;
    }
  }
  const router = new Router({ exportProjectSSE: ({ path }) => exportMessages(path.projectId) });
  const listener = await listen(0, async (request, response, url) => {
    await router.find(request, url, account).answer(response, {}, account);
  });

  const other = await fetch(`${listener.address}/fonts`);
  expect(await other.json()).toMatchObject({ detail: { code: "NOT_FOUND" } });

  const leaving = new AbortController();
  const answer = await fetch(`${listener.address}/projects/a%2F..%2Fb/exports`, {
    method: "POST",
    signal: leaving.signal,
  });
  expect(answer.headers.get("content-type")).toBe("text/event-stream");
  const first = await answer.body?.getReader().read();
  const event = `data: ${JSON.stringify({ ...message, task_id: "a/../b" })}\n\n`;
  expect(new TextDecoder().decode(first?.value)).toContain(event);
  leaving.abort();
  await expect.poll(() => stopped).toBe(true);
  await listener.close();
});
