import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { addSampleProject } from "#testing";
import { type Application, openApplication } from "./open-application.ts";
import { signUp } from "./sign-up.ts";

const email = "ann@example.org";

let folder: string;
let application: Application;
let page: Page;
let projectId: string;

async function open() {
  application = await openApplication({ folder });
  page = application.page;
  page.setDefaultTimeout(20_000);
}

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), "lumora-editor-"));
  await open();
  await signUp(application, email);
  projectId = await addSampleProject(application.service, email);
});
afterAll(async () => {
  await application.close();
  await rm(folder, { recursive: true, force: true });
});

const button = (name: string) => page.getByRole("button", { name, exact: true });

async function openEditor() {
  const { origin } = new URL(page.url());
  await page.goto(`${origin}/dashboard/editor/${projectId}`);
  await button("Export").waitFor();
}

test("a project keeps its changes when the service fails in the middle, and over a restart", async () => {
  const { control } = application.service;
  const saves = () => control.requests.filter(({ operation }) => operation === "saveProject");
  await openEditor();
  await page.getByRole("dialog", { name: "Tutorial" }).waitFor();
  await page.keyboard.press("Escape");

  control.refuseNext("saveProject");
  await button("Rename").click();
  await page.getByPlaceholder("Enter word").fill("River");
  await page.keyboard.press("Enter");
  await page.getByText("Failed to rename project").waitFor();
  control.refuseNext("saveProject");
  await button("Home").click();
  await page.getByText("“River” couldn't be saved yet").waitFor();
  await page.goBack();
  await page.getByRole("heading", { name: "River" }).waitFor();
  await page.getByText("“River” has been saved").waitFor();
  expect(saves()).toHaveLength(3);

  await application.close();
  await open();
  await button("Home").waitFor();
  await openEditor();
  await page.getByRole("heading", { name: "River" }).waitFor();
});
