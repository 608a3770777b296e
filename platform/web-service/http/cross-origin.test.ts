import { once } from "node:events";
import { type IncomingMessage, type OutgoingHttpHeaders, request } from "node:http";
import { afterAll, beforeAll, expect, test } from "vitest";
import { TestClient } from "../test-client.ts";

const client = new TestClient({ pageOrigins: ["http://localhost:3000", "http://127.0.0.1:*"] });
beforeAll(() => client.start());
afterAll(() => client.end());

async function ask(method: string, headers: OutgoingHttpHeaders): Promise<IncomingMessage> {
  const asking = request(`${client.service.address}/sign-in/google/credential`, {
    method,
    headers,
  });
  const [answer] = await once(asking.end("the secret of a browser's own profile"), "response");
  return answer.resume();
}

test.each(["https://lumora.internal", "http://localhost:3000", "http://127.0.0.1:5123"])(
  "a page of %s may ask and read the answer",
  async (Origin) => {
    const headers = { Origin, "Access-Control-Request-Headers": "authorization,x-amz-date" };
    const preflight = await ask("OPTIONS", headers);
    expect(preflight.headers).toMatchObject({
      "access-control-allow-origin": Origin,
      "access-control-allow-headers": "authorization,x-amz-date",
    });
    const { statusCode, headers: sent } = await ask("POST", { Origin });
    expect(statusCode).toBe(200);
    expect(sent).toMatchObject({
      "access-control-allow-origin": Origin,
      "cross-origin-resource-policy": "cross-origin",
      vary: "Origin",
      "x-content-type-options": "nosniff",
    });
  },
);

test.each([
  { Origin: "https://evil.example" },
  { Origin: "http://localhost:3001" },
  { Origin: "http://lumora.internal" },
  { Origin: "null" },
  // A name that its owner has pointed at this machine.
  { Origin: "http://evil.example:7300", Host: "evil.example:7300" },
])("a page of $Origin gets nothing", async (headers) => {
  for (const method of ["OPTIONS", "POST"]) {
    const answer = await ask(method, headers);
    expect(answer.statusCode).toBe(403);
    expect(answer.headers).not.toHaveProperty("access-control-allow-origin");
  }
});

test("the service's own forms are answered, and programs that are no page", async () => {
  const Host = "localhost:7300";
  expect((await ask("POST", { Host, Origin: `http://${Host}` })).statusCode).toBe(200);
  expect((await ask("POST", {})).statusCode).toBe(200);
});
