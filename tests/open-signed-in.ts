import { afterAll, beforeEach } from "vitest";
import { openApplication } from "./open-application.ts";
import { signUp } from "./sign-up.ts";

/** Opens the built application with a new user signed in, for all tests of a file. */
export async function openSignedIn(email = "ann@example.org") {
  const application = await openApplication();
  afterAll(() => application.close());
  const { page } = application;
  const { control } = application.service;
  await signUp(application, email);
  const home = page.url();
  // A test that is tried again would else begin where it failed.
  beforeEach(async ({ task }) => {
    if (task.result?.retryCount) await page.goto(home);
  });
  return {
    ...application,
    control,
    button: (name: string) => page.getByRole("button", { name, exact: true }),
    /** What the page has asked of one of the service's operations. */
    asked: (operation: string) =>
      control.requests.filter((request) => request.operation === operation),
  };
}
