import { once } from "node:events";
import { mkdirSync, readdirSync, writeFileSync } from "node:fs";
import { request } from "node:http";
import { join } from "node:path";
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from "vitest";
import { VALID_CODE_LIFE } from "#app/contract";
import { TestClient } from "./test-client.ts";

const client = new TestClient({
  admitted: ["@example.com"],
  waiting: ["waiting@other.org"],
  pageOrigins: ["http://app.test"],
});
beforeAll(() => client.start());
afterAll(() => client.end());

const refusal = (code: string, status = 400) => ({ status, data: { detail: { code } } });

test("an address registers with its mailed code, signs in and changes its preferences", async () => {
  const token = await client.signUp("Ada@example.com");
  await client.ask("PATCH account/preferences", { fillerwords: ["um", "uh"] }, token);
  await client.ask("PATCH account/preferences", { hotwords: ["Lumora"] }, token);
  expect(await client.ask("GET account", undefined, token)).toMatchObject({
    status: 200,
    data: {
      email: "ada@example.com",
      nickname: "ada",
      user_preferences: { fillerwords: ["um", "uh"], hotwords: ["Lumora"] },
    },
  });

  const login = (username: string, password: string) =>
    client.ask("POST account/login", { username, password });
  expect(await login("ada@example.com", "Wrong-1234")).toMatchObject(refusal("PASSWORD_INCORRECT"));
  expect(await login("eve@example.com", "x")).toMatchObject(refusal("ACCOUNT_NOT_REGISTER"));
  const again = { email: "ada@example.com", scene: "REGISTER" };
  expect(await client.ask("POST account/mail-code", again)).toMatchObject(
    refusal("ACCOUNT_REGISTER_FAIL_EMAIL_EXIST"),
  );
});

test("two preferences that are saved at once are both kept", async () => {
  const token = await client.signUp("amy@example.com");
  client.service.control.delayNext("updateUserPreferences", 60);
  await Promise.all([
    client.ask("PATCH account/preferences", { fillerwords: ["um"] }, token),
    client.ask("PATCH account/preferences", { hotwords: ["Lumora"] }, token),
  ]);
  const { data } = await client.ask("GET account", undefined, token);
  expect(data.user_preferences).toEqual({ fillerwords: ["um"], hotwords: ["Lumora"] });
});

test("a code is good for the latest mail, its address and scene, and only once", async () => {
  const email = "bob@example.com";
  const register = (validate_code: string, password = "Secret-1234", address = email) =>
    client.ask("POST account/register", { email: address, password, validate_code });
  const wrongCode = refusal("VALID_CODE_INCORRECT");

  const replaced = await client.mailedCode(email, "REGISTER");
  let code = await client.mailedCode(email, "REGISTER");
  while (code === replaced) code = await client.mailedCode(email, "REGISTER");
  expect(await register(replaced)).toMatchObject(wrongCode);
  expect(await register(code, "Secret-1234", "carl@example.com")).toMatchObject(wrongCode);
  expect(await register(code, "short")).toMatchObject(refusal("PASSWORD_INVALID"));
  expect(await register(code)).toMatchObject({ status: 200 });

  const reset = (validate_code: string, address = email) =>
    client.ask("POST account/reset-password", {
      email: address,
      password: "Another-1234",
      validate_code,
    });
  expect(await reset(code)).toMatchObject(wrongCode);
  expect(await reset(code, "eve@example.com")).toMatchObject(refusal("ACCOUNT_NOT_REGISTER"));
  const resetCode = await client.mailedCode(email, "RESET_PWD");
  expect(await reset(resetCode)).toMatchObject({ status: 200 });
  expect(await reset(resetCode)).toMatchObject(wrongCode);
  const form = { username: email, password: "Another-1234" };
  expect(await client.ask("POST account/login", form)).toMatchObject({ status: 200 });
});

test("a code and a sign-in end with their lives", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  const form = { email: "dan@example.com", password: "Secret-1234" };
  const validate_code = await client.mailedCode(form.email, "REGISTER");
  vi.setSystemTime(Date.now() + VALID_CODE_LIFE);
  expect(await client.ask("POST account/register", { ...form, validate_code })).toMatchObject(
    refusal("VALID_CODE_INCORRECT"),
  );

  const signedOut = refusal("TOKEN_INVALID", 401);
  const [early, late] = [await client.signUp(form.email), await client.signUp("dora@example.com")];
  expect(await client.ask("GET account", undefined, early)).toMatchObject({ status: 200 });
  client.service.expireToken(early);
  expect(await client.ask("GET account", undefined, early)).toMatchObject(signedOut);
  const day = 24 * 60 * 60 * 1000;
  for (const daysWithoutUse of [0, 29, 29]) {
    vi.setSystemTime(Date.now() + daysWithoutUse * day);
    expect(await client.ask("GET account", undefined, late)).toMatchObject({ status: 200 });
  }
  vi.setSystemTime(Date.now() + 31 * day);
  expect(await client.ask("GET account", undefined, late)).toMatchObject(signedOut);
  expect(await client.ask("GET account")).toMatchObject(signedOut);

  await client.signUp("dirk@example.com");
  const kept = (folder: string) => readdirSync(join(client.dataFolder, folder)).length;
  expect([kept("tokens"), kept("mail-codes")]).toEqual([1, 0]);
});

test("a new password ends every sign-in, also one that is still being checked", async () => {
  const email = "hal@example.com";
  const [token, other] = [await client.signUp(email), await client.signUp("ida@example.com")];
  const validate_code = await client.mailedCode(email, "RESET_PWD");
  const form = { email, password: "Another-1234", validate_code };
  client.service.control.delayNext("login", 30);
  const [reset, late] = await Promise.all([
    client.ask("POST account/reset-password", form),
    client.ask("POST account/login", { username: email, password: "Secret-1234" }),
  ]);
  expect(reset.status).toBe(200);
  const statusOf = async (used?: string) =>
    (await client.ask("GET account", undefined, used)).status;
  expect(await Promise.all([token, late.data.access_token, other].map(statusOf))).toEqual([
    401, 401, 200,
  ]);
});

test("a code can't be guessed", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  const email = "jan@example.com";
  const tooMany = refusal("TOO_MANY_REQUESTS", 429);
  const register = async (validate_code: string) =>
    client.ask("POST account/register", { email, password: "Secret-1234", validate_code });
  const code = await client.mailedCode(email, "REGISTER");
  const wrong = code === "000000" ? "000001" : "000000";
  for (let tries = 1; tries < 5; tries++) {
    expect(await register(wrong)).toMatchObject(refusal("VALID_CODE_INCORRECT"));
  }
  expect(await register(wrong)).toMatchObject(tooMany);
  expect(await register(code)).toMatchObject(tooMany);

  const ask = () => client.ask("POST account/mail-code", { email, scene: "REGISTER" });
  for (let codes = 2; codes <= 10; codes++) expect(await ask()).toMatchObject({ status: 200 });
  expect(await ask()).toMatchObject(tooMany);
  vi.setSystemTime(Date.now() + 60 * 60_000);
  expect(await register(await client.mailedCode(email, "REGISTER"))).toMatchObject({ status: 200 });
});

test("a password can't be guessed", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  const username = "kim@example.com";
  await client.signUp(username);
  const login = (password: string) => client.ask("POST account/login", { username, password });
  const wrong = await Promise.all(Array.from({ length: 7 }, (_, try_) => login(`Wrong-${try_}`)));
  expect(wrong.map(({ status }) => status).sort()).toEqual([400, 400, 400, 400, 400, 429, 429]);
  expect(await login("Secret-1234")).toMatchObject(refusal("TOO_MANY_REQUESTS", 429));
  vi.setSystemTime(Date.now() + 60_000);
  expect(await login("Secret-1234")).toMatchObject({ status: 200 });
});

test("an address outside the beta is refused and finds its place on the wait list", async () => {
  const placeOf = async (email: string) =>
    (await client.ask(`GET wait-list?email=${encodeURIComponent(email)}`)).data.wait_user;
  expect(
    await client.ask("POST account/mail-code", { email: "waiting@other.org", scene: "REGISTER" }),
  ).toMatchObject(refusal("MAIL_VALID_CODE_FAIL_MAIL_NOT_WHITE_LIST"));
  expect(await placeOf("nobody@other.org")).toBeNull();
  expect(await placeOf("waiting@other.org")).toEqual({ is_submitted_questions: 0 });
  const answers = { "What do you make?": ["Films", "Ads"], "Team size?": "2" };
  await client.ask("POST wait-list", { email: "waiting@other.org", answers });
  expect(await placeOf("waiting@other.org")).toEqual({ is_submitted_questions: 1 });
});

test.each([
  { page: "connect/qrconnect?appid=app", login: "login-federated", provider: "Weixin" },
  { page: "sign-in/google?client_id=app", login: "login-google", provider: "Google" },
])("$provider's page sends back a code that signs in once", async ({ page, login, provider }) => {
  const redirect_uri = "http://app.test/dashboard?a=1";
  const state = `"><script>`;
  const address = `${client.service.address}/${page}&${new URLSearchParams({ redirect_uri, state })}`;
  const shown = await fetch(address);
  expect(await shown.text()).not.toContain(state);
  const [own = ""] = shown.headers.getSetCookie();

  const press = async (answer: string, cookie = own) => {
    const body = new URLSearchParams({
      appid: "app",
      client_id: "app",
      redirect_uri,
      state,
      answer,
    });
    const headers = { cookie: cookie.replace(/;.*/, "") };
    const response = await fetch(address, { method: "POST", body, headers, redirect: "manual" });
    return new URL(response.headers.get("location") ?? "about:blank");
  };
  // Without the browser's secret any program could agree in the user's name.
  expect((await press("allow", "none")).href).toBe("about:blank");
  const refused = await press("refuse");
  expect([...refused.searchParams]).toEqual([
    ["a", "1"],
    ["state", state],
  ]);

  const exchange = ({ searchParams }: URL) => {
    const code = searchParams.get("code");
    return client.ask(`POST account/${login}`, { code, provider, client_id: "app", redirect_uri });
  };
  const signIn = async (cookie?: string) => {
    const { data } = await exchange(await press("allow", cookie));
    return (await client.ask("GET account", undefined, data.access_token)).data.id;
  };
  const agreed = await press("allow");
  expect(await exchange(agreed)).toMatchObject({ status: 200 });
  expect(await exchange(agreed)).toMatchObject(refusal("FEDERATED_LOGIN_FAIL"));

  const [other = ""] = (await fetch(address)).headers.getSetCookie();
  const [first, again, others] = [await signIn(), await signIn(), await signIn(other)];
  expect(first).toEqual(expect.any(String));
  expect(again).toBe(first);
  expect(others).not.toBe(first);

  for (const other of ["javascript:alert(1)//", "http://evil.test"]) {
    const unsafe = address.replace(encodeURIComponent("http://app.test"), other);
    expect((await fetch(unsafe)).status).toBe(400);
    const form = new URLSearchParams({ redirect_uri: other, answer: "allow" });
    expect((await fetch(unsafe, { method: "POST", body: form })).status).toBe(400);
  }
});

test("requests are checked and refused by name", async () => {
  const token = await client.signUp("eva@example.com");
  expect((await fetch(`${client.service.address}/nowhere`)).status).toBe(404);
  expect(await client.ask("GET fonts")).toMatchObject(refusal("TOKEN_INVALID", 401));
  for (const sent of [[], { files: "a" }, { files: [{ filename: 1 }] }]) {
    expect(await client.ask("POST uploads", sent, token)).toMatchObject(
      refusal("ARGUMENT_INVALID"),
    );
  }
  for (const address of ["projects/%E0%A4", "assets?skip=&limit=10", "assets?skip=0&limit=1.5"]) {
    expect(await client.ask(`GET ${address}`, undefined, token)).toMatchObject(
      refusal("ARGUMENT_INVALID"),
    );
  }
});

test.each([
  "account/login",
  "sign-in/google/credential",
  "rest/wd/common/log/collect/misc2?v=3.10.45&qpn=lumora",
  "rest/device/log",
])("what is sent to %s without end is refused before it fills the memory", async (path) => {
  const sending = request(`${client.service.address}/${path}`, { method: "POST" });
  sending.on("error", () => {});
  for (let megabytes = 0; megabytes < 3; megabytes++) sending.write(Buffer.alloc(1024 * 1024));
  const [answer] = await once(sending, "response");
  expect(answer.statusCode).toBe(413);
  // Browsers hear of it only when they have sent all, and by then it is more than a connection holds.
  await new Promise<void>((sent) => sending.end(Buffer.alloc(20 * 1024 * 1024), sent));
  sending.destroy();
});

test("whoever isn't signed in is refused before the whole request has come", async () => {
  const address = `${client.service.address}/projects/1`;
  const sending = request(address, { method: "PATCH" }).on("error", () => {});
  sending.write("{");
  const [answer] = await once(sending, "response");
  expect(answer.statusCode).toBe(401);
  sending.destroy();
});

test("who sends a large request slowly holds up nobody else", async () => {
  const token = await client.signUp("leo@example.com");
  const project = { project_name: "x".repeat(3_000_000) };
  const text = JSON.stringify(project);
  const slow = [0, 1, 2].map(() => {
    const headers = { Authorization: `Bearer ${token}`, "Content-Length": text.length };
    const path = `${client.service.address}/projects/1`;
    const sending = request(path, { method: "PATCH", headers }).on("error", () => {});
    sending.write(text.slice(0, 1000));
    return sending;
  });
  const files = () => readdirSync(join(client.dataFolder, "job-files"));
  await expect.poll(files).toHaveLength(slow.length);
  const unknown = refusal("NOT_FOUND", 404);
  expect(await client.ask("PATCH projects/1", project, token)).toMatchObject(unknown);
  // They were still being heard, and get their answers, too.
  for (const sending of slow) {
    sending.end(text.slice(1000));
    const [answer] = await once(sending, "response");
    expect(answer.resume().statusCode).toBe(404);
  }
  await expect.poll(files).toEqual([]);
});

test("a test can refuse or delay the next call and read what was asked", async () => {
  const form = { username: "nobody@example.com", password: "x" };
  client.service.control.refuseNext("login", "TOO_MANY_REQUESTS", "Later", 429);
  expect(await client.ask("POST account/login", form)).toMatchObject(
    refusal("TOO_MANY_REQUESTS", 429),
  );
  client.service.control.delayNext("login", 60);
  const before = performance.now();
  expect(await client.ask("POST account/login", form)).toMatchObject(
    refusal("ACCOUNT_NOT_REGISTER"),
  );
  expect(performance.now() - before).toBeGreaterThan(55);
  expect(client.service.control.requests.slice(-2)).toEqual(
    Array(2).fill({
      operation: "login",
      method: "POST",
      path: "/account/login",
      signedIn: false,
      sent: form,
    }),
  );
});

test("accounts, sign-ins and codes are there after a restart, and nothing half done", async () => {
  const token = await client.signUp("fay@example.com");
  const validate_code = await client.mailedCode("gil@example.com", "REGISTER");
  // As a kill leaves them.
  const parts = join(client.dataFolder, "stock/film-mp4.unfinished.mp4-parts");
  mkdirSync(parts);
  writeFileSync(join(parts, "picture.png"), "");
  await client.restart();
  expect(await client.ask("GET account", undefined, token)).toMatchObject({ status: 200 });
  const form = { email: "gil@example.com", password: "Secret-1234", validate_code };
  expect(await client.ask("POST account/register", form)).toMatchObject({ status: 200 });
  const kept = readdirSync(client.dataFolder, { recursive: true, withFileTypes: true });
  expect(kept.filter(({ name }) => name.includes("unfinished"))).toEqual([]);
});
