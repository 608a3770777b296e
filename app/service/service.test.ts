import { mkdtempSync, rmSync } from "node:fs";
import { createServer, type RequestListener } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { QueryClient } from "@tanstack/react-query";
import {
  afterAll,
  afterEach,
  beforeAll,
  beforeEach,
  expect,
  onTestFinished,
  test,
  vi,
} from "vitest";
import { type ExportParameters, SEND_VALID_CODE_BY_REGISTER } from "#app/contract";
import { startWebService, type WebService } from "#platform/web-service";
import { TestControl } from "#testing";

const email = "ada@example.com";
const password = "Secret-1234";
const dataFolder = mkdtempSync(join(tmpdir(), "service-client-"));
const control = new TestControl();
let server: WebService;
let values: Map<string, string>;

beforeAll(async () => {
  server = await startWebService({ port: 0, staticPort: 0, dataFolder, gate: control });
});
afterAll(async () => {
  await server.close();
  rmSync(dataFolder, { recursive: true });
});
beforeEach(() => {
  values = new Map();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => values.get(key) ?? null,
    setItem: (key: string, value: string) => values.set(key, value),
  });
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

/** The page's client, with its settings for the service at an address. */
async function clientOf(address = server.address, timeout = 60_000) {
  vi.stubEnv("VITE_SERVICE_URL", address);
  vi.stubEnv("VITE_SERVICE_TIMEOUT", String(timeout));
  vi.resetModules();
  const { LStorage } = await import("../storage.ts");
  return {
    ...(await import("./accounts.ts")),
    ...(await import("./error-texts.ts")),
    ...(await import("./index.ts")),
    LStorage,
  };
}

async function failureOf(call: Promise<unknown>): Promise<unknown> {
  return call.then(
    () => expect.unreachable("The call succeeded"),
    (error) => error,
  );
}

test("a user registers, signs in and is known by the token from then on", async () => {
  const client = await clientOf();
  await client.mail_validate_code({ email, scene: SEND_VALID_CODE_BY_REGISTER });
  const validate_code = /\d{6}/.exec(server.mails().at(-1)?.text ?? "")?.[0] ?? "";
  await client.register({ email, password, validate_code });
  const { access_token } = await client.login({ username: email, password });
  expect(control.requests.every(({ signedIn }) => !signedIn)).toBe(true);

  client.LStorage.setBearer(access_token);
  await client.updateUserPreferences({ fillerwords: ["um"] });
  const account = () => new QueryClient().fetchQuery(client.accountQueries.token());
  expect(await account()).toMatchObject({ email, user_preferences: { fillerwords: ["um"] } });

  server.expireToken(access_token);
  expect(await failureOf(account())).toMatchObject({ detail: { code: "TOKEN_INVALID" } });
});

test("a refusal leads to a text and to the field that it is about", async () => {
  const client = await clientOf();
  const unknown = await failureOf(client.login({ username: "eve@example.com", password }));
  expect(client.checkLoginFieldError(unknown)).toBe(1);
  expect(client.getErrorMsgFromServer(unknown)).toBe("The email address has not been registered");
  const mistyped = await failureOf(client.login({ username: email, password: "Wrong-1234" }));
  expect(client.checkLoginFieldError(mistyped)).toBe(2);

  const form = { email: "bob@example.com", password, validate_code: "000000" };
  const wrongCode = await failureOf(client.register(form));
  expect(client.checkRegisterFieldError(wrongCode)).toBe(1);
  const again = { email, scene: SEND_VALID_CODE_BY_REGISTER } as const;
  const known = await failureOf(client.mail_validate_code(again));
  expect(client.checkSendCodeFieldError(known)).toBe(1);

  // A service of a later release may know more codes.
  const newer = { detail: { code: "NEW_CODE", msg: "The reason" } };
  expect(client.getErrorMsgFromServer(newer)).toBe("The reason");
  expect(client.getErrorMsgFromServer({ detail: { code: "NEW_CODE" } })).toBe("");
  expect(client.checkLoginFieldError(newer)).toBe(0);
});

test("a call without an answer is an ordinary error", async () => {
  control.delayNext("login", 60_000);
  for (const address of [server.address, "http://127.0.0.1:9/"]) {
    const client = await clientOf(address, 200);
    const error = await failureOf(client.login({ username: email, password }));
    expect(error).toBeInstanceOf(Error);
    expect(error).not.toHaveProperty("detail");
    expect(client.checkLoginFieldError(error)).toBe(0);
    expect(client.getErrorMsgFromServer(error)).toContain("can't be reached");
  }
});

test("an id from the address bar leads to no other operation", async () => {
  const client = await clientOf();
  client.LStorage.setBearer((await client.login({ username: email, password })).access_token);
  await failureOf(client.getProject("x/../../account"));
  expect(control.requests.at(-1)).toMatchObject({ operation: "getProject" });
  await expect(client.getProject("..")).rejects.toThrow("projectId");
});

/** A service that only exports. */
async function startExporter(answer: RequestListener): Promise<string> {
  const exporter = createServer(answer);
  await new Promise<void>((resolve) => exporter.listen(0, "127.0.0.1", resolve));
  onTestFinished(() => void exporter.close());
  const address = exporter.address();
  if (address === null || typeof address === "string") throw new Error("No port");
  return `http://127.0.0.1:${address.port}/`;
}

const parameters: ExportParameters = {
  resolution: "1080P",
  quality: "standard",
  format: "mp4",
  vcodec: "h264",
  subtitle_format: "",
  frame_rate: "25",
  export_name: "Film",
};

test("an export is followed to its end, however long it takes", async () => {
  const timeout = 50;
  const address = await startExporter(async (_, response) => {
    response.writeHead(200, { "Content-Type": "text/event-stream" });
    response.write('data: {"task_id": "7", "status"');
    await pause(4 * timeout);
    response.write(': "PROGRESSING"}\n\ndata: {"task_id": "7", "status": "COMPLETE"}\n\n');
    // The service may keep the connection open.
  });
  const client = await clientOf(address, timeout);
  const seen: string[] = [];
  const onError = vi.fn();
  await client.exportProjectSSE("42", ({ data }) => seen.push(data.status), onError, parameters);
  expect(seen).toEqual(["PROGRESSING", "COMPLETE"]);
  expect(onError).not.toHaveBeenCalled();
});

test("an export that is refused or lost ends in one error, and is not started again", async () => {
  const requests: string[] = [];
  const address = await startExporter((request, response) => {
    requests.push(`${request.method} ${request.url}`);
    if (requests.length > 1) {
      response.writeHead(403).end('{"detail": {"code": "CONTENT_REFUSED"}}');
    } else {
      response.write('data: {"task_id": "7", "status": "PROGRESSING"}\n\n', () =>
        response.destroy(),
      );
    }
  });
  const client = await clientOf(address);
  const onError = vi.fn();
  await client.exportProjectSSE("42", () => {}, onError, parameters);
  await pause(200);
  expect(requests).toEqual(["POST /projects/42/exports"]);
  await client.exportProjectSSE("42", () => {}, onError, parameters);
  expect(onError).toHaveBeenCalledTimes(2);
  expect(onError).toHaveBeenLastCalledWith(
    expect.objectContaining({ detail: { code: "CONTENT_REFUSED" } }),
  );
});
