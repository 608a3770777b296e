import { afterAll, beforeAll, test } from "vitest";
import { type Application, openApplication } from "./open-application.ts";
import { signUp } from "./sign-up.ts";

let application: Application;
beforeAll(async () => {
  application = await openApplication();
});
afterAll(() => application.close());

test("first look", async () => {
  const { page, service } = application;
  page.on("console", (m) => console.log(m.type(), m.text()));
  await signUp(application, "ann@example.org");
  await page.getByRole("button", { name: "AI Captions" }).first().click();
  await page.waitForTimeout(2500);
  for (const p of service.logCollector.packages) console.log(JSON.stringify(p, null, 1));
});
