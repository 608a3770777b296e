/*
 * Runs the register page in a real browser with `fetch` replaced, so no request leaves the test.
 * One test follows the tip about differing passwords through edits of either field; the other
 * holds back the answers and releases them one by one, to show that a send left behind doesn't
 * touch the current one.
 */
import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { MemoryRouter } from "react-router";
import { afterEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { RE_SEND_INTERVAL } from "#app/contract";
import { show } from "#ui/testing";
import { RegisterPage } from "./register-page.tsx";

// Two calls, because restoring mocks brings back `Date.now` but not the stubbed `fetch`.
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const showPage = () =>
  show(
    <QueryClientProvider client={new QueryClient()}>
      <MemoryRouter>
        <RegisterPage pageType={0} />
      </MemoryRouter>
    </QueryClientProvider>,
  );

test("passwords that differ are told of, whichever was typed last", async () => {
  vi.stubGlobal("fetch", async () => Response.json({}));
  showPage();
  await userEvent.type(page.getByPlaceholder("Enter your email address"), "ann@example.org{Enter}");
  const password = page.getByPlaceholder("Password", { exact: true });
  const retype = page.getByPlaceholder("Retype password");
  const tip = page.getByText("The two passwords should be the same");
  await userEvent.fill(password, "Secret-1234");
  await userEvent.fill(retype, "Secret-1234");
  await expect.element(tip).not.toBeInTheDocument();

  // Both texts have 11 characters, so the tip comes while the focus is still in the password
  // field.
  await userEvent.fill(password, "Secret-1235");
  await expect.element(tip).toBeVisible();
  await userEvent.fill(password, "Secret-1234");
  await expect.element(tip).not.toBeInTheDocument();

  // Now 13 characters stand against 11, which typing alone doesn't report; the tab leaves the
  // field and brings the tip.
  await userEvent.fill(password, "Secret-123456");
  await userEvent.tab();
  await expect.element(tip).toBeVisible();
  await userEvent.fill(retype, "Secret-123456");
  await expect.element(tip).not.toBeInTheDocument();
  await userEvent.type(retype, "7{Enter}");
  await expect.element(tip).toBeVisible();
});

test("a code that arrives after a step back leaves the user with the address", async () => {
  // Holds one release function for each request, in the order sent: Ann's first code, her resend,
  // then Eve's.
  const sends: (() => void)[] = [];
  vi.stubGlobal(
    "fetch",
    () => new Promise((resolve) => sends.push(() => resolve(Response.json({})))),
  );
  showPage();
  const address = page.getByPlaceholder("Enter your email address");
  await userEvent.type(address, "ann@example.org{Enter}");
  await expect.poll(() => sends).toHaveLength(1);
  sends[0]?.();
  await expect.element(page.getByPlaceholder("Verification code")).toBeVisible();

  // Moves the clock a second past the resend interval, so that the countdown is over and the
  // button can be clicked.
  const later = Date.now() + RE_SEND_INTERVAL + 1000;
  vi.spyOn(Date, "now").mockImplementation(() => later);
  await userEvent.click(page.getByRole("button", { name: "Resend" }));
  await userEvent.click(page.getByRole("button", { name: "Previous step" }));
  await userEvent.fill(address, "eve@example.org");
  await userEvent.keyboard("{Enter}");
  await expect.poll(() => sends).toHaveLength(3);

  // The code for Ann says nothing about the one for Eve, which is still on its way.
  sends[1]?.();
  // Nothing is expected to change, so there is no state to poll for; the pause gives a wrong
  // reaction time to show.
  await new Promise((resolve) => setTimeout(resolve, 100));
  await expect.element(address).toHaveAttribute("readonly");
  sends[2]?.();
  await expect.element(page.getByPlaceholder("Verification code")).toBeVisible();
});
