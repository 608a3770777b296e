import { onTestFinished } from "vitest";
import { openApplication } from "./open-application.ts";
import { signUp } from "./sign-up.ts";

/** Opens the built application with a new user signed in, until the test ends. */
export async function openSignedIn(email = "ann@example.org") {
  const application = await openApplication();
  onTestFinished(() => application.close());
  await signUp(application, email);
  const { page } = application;
  const { control } = application.service;
  return {
    ...application,
    control,
    button: (name: string) => page.getByRole("button", { name, exact: true }),
    /** What the page has asked of one of the service's operations. */
    asked: (operation: string) =>
      control.requests.filter((request) => request.operation === operation),
  };
}
