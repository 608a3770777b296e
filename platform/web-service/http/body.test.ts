import { once } from "node:events";
import { createServer, type IncomingMessage, request } from "node:http";
import { expect, onTestFinished, test } from "vitest";
import { readText } from "./body.ts";

test("a request that falls silent is ended", async () => {
  const server = createServer().listen(0, "127.0.0.1");
  onTestFinished(() => void server.close());
  await once(server, "listening");
  const address = server.address();
  if (typeof address !== "object") throw new Error("The server has no port");
  const sending = request({ port: address?.port, method: "POST" }).on("error", () => {});
  sending.write("{");
  const [received]: IncomingMessage[] = await once(server, "request");
  await expect(received && readText(received, undefined, 50)).rejects.toMatchObject({
    status: 408,
  });
});
