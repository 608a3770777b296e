/*
 * Checks what the page reports about its use, by reading the file in which the service's log
 * collector writes down the packages it receives. Each test starts signed in, in a folder of its
 * own, and acts on the page; `packages` reads the whole file anew at each call, and `clicks` and
 * `records` pick their entries out of it. As packages arrive some time after their cause, the
 * checks poll these helpers. The page's console is gathered too, to search it for secrets.
 */
import { readFileSync } from "node:fs";
import { mkdtemp, readFile, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build } from "esbuild";
import type { Page } from "playwright-core";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { addSampleProject } from "#testing";
import { type Application, openApplication } from "./open-application.ts";
import { signUp } from "./sign-up.ts";

const email = "ann@example.org";
const password = "Secret-1234"; // That of `signUp`.

let folder: string;
let application: Application;
let page: Page;
/** Everything that the page has said on its console. */
let said: string[];

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), "lumora-telemetry-"));
  application = await openApplication({ folder });
  page = application.page;
  said = [];
  // Attached before `signUp`, so what the page says while signing in is kept as well.
  page.on("console", (line) => said.push(line.text()));
  await signUp(application, email);
});
afterEach(async () => {
  await application.close();
  // Chromium still writes for a moment after its window is gone.
  await rm(folder, { recursive: true, force: true, maxRetries: 10 });
});

const button = (name: string) => page.getByRole("button", { name, exact: true });
/** What the collector has written down so far, a line for each package. */
const packages = () =>
  readFileSync(join(folder, "service/log-collector/packages.jsonl"), "utf8")
    .split("\n")
    .slice(0, -1)
    .map((line) => {
      // The body is JSON within JSON, so it is parsed a second time, while the rest of the line
      // stays beside it. The piece after the last line break was cut off above: it is empty, or a
      // line not yet fully written.
      const { body, ...rest } = JSON.parse(line);
      return { ...rest, data: JSON.parse(body) };
    });

/** Clicks that have arrived, each with its package. */
const clicks = (action: string) =>
  packages().flatMap(({ data, ...rest }) =>
    data.logs
      .map((log: { event_package?: { task_event?: object } }) => log.event_package?.task_event)
      .filter((event?: { element_package: { action: string } }) =>
        event?.element_package.action.includes(action),
      )
      .map((event: object) => ({ ...rest, common: data.common, event })),
  );

/** Records of the monitor, of the last page load. */
function records(key: string) {
  // A monitor package carries its batch as JSON text in its first log, hence one more parse.
  const batches = packages()
    .filter(({ channel }) => channel === "monitor")
    .map(({ data }) => JSON.parse(data.logs[0].stat_package.custom_stat_event.value));
  // The session of the latest batch stands for the last page load, and batches of earlier ones are
  // dropped. Without a batch the result is empty.
  const session = batches.at(-1)?.vantrel_session_id;
  return batches
    .filter((batch) => batch.vantrel_session_id === session)
    .flatMap(({ data }) => data)
    .filter((record) => record.key === key);
}

test("a click arrives a second later, with its user and its page", async () => {
  await button("Marketing Video").first().click();
  await expect.poll(() => clicks("MARVID_GUIDE")).toHaveLength(1);
  const [{ common, event }] = clicks("MARVID_GUIDE");
  expect(common.identity_package).toMatchObject({
    user_id: email,
    device_id: expect.stringMatching(/^web_/),
  });
  expect(event.url_package.page).toMatch(/\/dashboard$/);

  // Without a reload.
  await page.goBack();
  await button("Smart Slicing").first().click();
  await expect.poll(() => clicks("SMART_CLIP_GUIDE")).toHaveLength(1);
  const next = clicks("SMART_CLIP_GUIDE")[0].event;
  // The same address visited again is a visit of its own: the page is equal, the identity is not.
  expect(next.url_package.identity).not.toBe(event.url_package.identity);
  expect(next.url_package.page).toBe(event.url_package.page);
  expect(next.refer_url_package.page).toMatch(/\/dashboard\/process\/[\w-]+$/);
});

test("page views report themselves once their plugin is on the application's logger", async () => {
  // Bundles the plugin in memory as a script that puts its exports on the global `plugins`, where
  // the page can reach them.
  const { outputFiles } = await build({
    stdin: {
      contents: 'export { AutoPV } from "#telemetry/logger/plugins"',
      resolveDir: import.meta.dirname,
    },
    bundle: true,
    write: false,
    format: "iife",
    globalName: "plugins",
  });
  await page.evaluate(`{
    ${outputFiles[0]?.text}
    _SONDREL.instances[0].plug(plugins.AutoPV);
  }`);
  await button("Assets").click();
  await button("Home").click();

  const views = () =>
    packages()
      .flatMap(({ data }) => data.logs)
      .map((log) => log.event_package?.show_event)
      .filter((event) => event?.type === 10)
      .map(({ sub_action, url_package }) => [sub_action, new URL(url_package.page).pathname]);
  const [enter, leave] = [1, 2];
  // Three visits give five records, since the last page has been entered but not left. Their order
  // counts too.
  await expect.poll(views).toEqual([
    [enter, "/dashboard"],
    [leave, "/dashboard"],
    [enter, "/dashboard/asset"],
    [leave, "/dashboard/asset"],
    [enter, "/dashboard"],
  ]);
});

test("the page load and each call of the service are recorded, and then nothing more", async () => {
  // Starts a new page load, so that `records` leaves out the one in which `signUp` ran.
  await page.goto(`${new URL(page.url()).origin}/dashboard/`);
  await button("Home").waitFor();
  const stages = () => records("load").map(({ dimension }) => dimension.event_name);
  await expect.poll(() => stages()).toEqual(["vantrel_init", "h5_load"]);

  const { requests } = application.service.control;
  const before = requests.length;
  await button("Assets").click();
  await expect.poll(() => requests.length).toBeGreaterThan(before);
  // Both lists are made anew at each try, as further requests and records may still come in.
  await vi.waitFor(() => {
    const asked = requests.slice(before).map(({ path }) => path.replace(/\?.*/, ""));
    const addresses = records("api").map(({ dimension }) => new URL(dimension.api).pathname);
    // Compares as many of the latest records as there were requests: three requests, the last
    // three records. Both are sorted, because records may arrive in another order. The poll above
    // ensures at least one request, as `slice(-0)` would give all records.
    expect(addresses.slice(-asked.length).sort()).toEqual(asked.sort());
  }, 30_000);
  // Rejects from a timer, so the error stays unhandled in the page and doesn't fail `evaluate`.
  await page.evaluate(() => setTimeout(() => Promise.reject(new Error("unheard")), 0));
  await expect.poll(() => records("error")).toHaveLength(1);

  const arriving = async () => {
    const arrived = packages().length;
    await page.waitForTimeout(8000); // A request that waits in vain for its timing is sent after seven.
    return packages().length - arrived;
  };
  // Repeats the eight seconds until a stretch passes in which no package arrives.
  await expect.poll(arriving).toBe(0);
});

test("neither password nor token nor an address that opens a file leaves the page", async () => {
  const project = await addSampleProject(application.service, email);
  // Kept for the search at the end. The sign-in through the form gives a second token, and neither
  // may turn up.
  const token = await page.evaluate(() => localStorage.getItem("lumora-token"));
  await page.evaluate(() => localStorage.removeItem("lumora-token"));
  await page.reload();
  await page.getByPlaceholder("Enter your email address").fill(email);
  await page.getByPlaceholder("Enter your password").fill(password);
  await page.getByPlaceholder("Enter your password").press("Enter");
  await button("Home").waitFor();
  const newToken = await page.evaluate(() => localStorage.getItem("lumora-token"));
  const readCodes = new Set<string>();
  // Listens before the editor is opened, to gather the codes from the addresses that the page
  // really requests.
  page.on("request", (request) => {
    const code = new URL(request.url()).searchParams.get("read");
    if (code) readCodes.add(code);
  });
  await page.goto(`${new URL(page.url()).origin}/dashboard/editor/${project}`);
  await button("Export").waitFor();
  // With no code gathered, the search below would prove nothing about them.
  await expect.poll(() => readCodes.size).toBeGreaterThan(0);
  // As another team's code would, which wants to know of every resource.
  await page.evaluate(() => {
    const { Vantrel, _SONDREL }: Record<string, never> = Object(window);
    const [sondrel] = Object(_SONDREL).instances;
    Reflect.construct(Vantrel, [{ projectId: "other", sondrel, resourceSampling: 1 }]);
  });
  await expect.poll(() => JSON.stringify(records("resource"))).toContain("read=***");

  const file = await readFile(join(folder, "service/log-collector/packages.jsonl"), "utf8");
  // Shows that masked addresses did arrive, so the search doesn't pass merely because none were
  // sent.
  expect(file).toContain("read=***");
  // Chromium names the files that it loads itself.
  const lines = said.filter((line) => !line.startsWith("Mixed Content"));
  for (const secret of [password, token, newToken, ...readCodes]) {
    if (!secret) throw new Error("A secret is missing.");
    expect(file).not.toContain(secret);
    expect(lines.join("\n")).not.toContain(secret);
  }
});

test("a click just before a reload or the window's closing arrives once", async () => {
  await page.goto(`${new URL(page.url()).origin}/dashboard/`);
  await button("AI Captions").first().click();
  await page.reload();
  // The click must neither be lost with the old page nor be sent again by the new one.
  await expect.poll(() => clicks("AI_CAPTION_GUIDE")).toHaveLength(1);

  await button("AI Captions").first().click();
  // With `runBeforeUnload` the call doesn't wait for the page to close, so the application's end
  // is awaited before the file is read.
  await page.close({ runBeforeUnload: true });
  await application.ended;
  // The first click may have come in any way, but the one sent while closing must have used a
  // `no-cors` request.
  await expect
    .poll(() => clicks("AI_CAPTION_GUIDE"))
    .toMatchObject([{}, { "sec-fetch-mode": "no-cors" }]);
});
