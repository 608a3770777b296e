/*
 * Drives the application's page through registering, signing in and out, resetting a password and
 * the detours around them. Before a test, a temporary folder and an application are made;
 * `folder`, `application` and `page` are shared, so the helpers work on whichever application was
 * opened last. The tests act as a user would, then check the page's address, its controls and the
 * requests that the service on this machine has noted. What the page does at its own pace is
 * waited for or polled, since a click returns before its effects are there.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page, Request } from "playwright-core";
import { preview } from "vite";
import { afterEach, beforeEach, expect, onTestFinished, test } from "vitest";
import { type Application, openApplication } from "./open-application.ts";
import { signUp } from "./sign-up.ts";

const email = "ann@example.org";
const password = "Secret-1234"; // That of `signUp`.
/** Where the page asks who is signed in. */
const accountCall = "http://localhost:7300/account";

let folder: string;
let application: Application;
let page: Page;

/**
 * Replaces the shared variables but keeps the folder, so a second call starts with what the
 * earlier application stored there. The earlier one must be closed first, because `afterEach`
 * closes just the one that `application` holds by then.
 */
async function open() {
  application = await openApplication({ folder });
  page = application.page;
}

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), "lumora-sign-in-"));
  await open();
});
afterEach(async () => {
  // Closed before its folder is removed, as a running application could still write there.
  await application.close();
  await rm(folder, { recursive: true, force: true, maxRetries: 10 });
});

/**
 * `page` is read at each call, so these helpers go on working after `open` has replaced it.
 */
const button = (name: string) => page.getByRole("button", { name, exact: true });
const home = () => button("Home");
/**
 * Leaves out the origin but keeps the query, for example `/dashboard?from=test`.
 */
const path = () => new URL(page.url()).pathname + new URL(page.url()).search;
/**
 * Counts over the service's whole list. To see what one step adds, note the number before it, as
 * `resets` does below.
 */
const asked = (operation: string) =>
  application.service.control.requests.filter((request) => request.operation === operation).length;

function mailedCode() {
  // Takes the first six digits in a row from the latest mail, so call it only after the mail that
  // matters has come. Without a mail the empty text has no match, and the error follows.
  const code = /\d{6}/.exec(application.service.mails().at(-1)?.text ?? "")?.[0];
  if (!code) throw new Error("No code was mailed.");
  return code;
}

/** Presses Tab until the control has the focus, and shows it. Wherever that was, it comes round. */
async function tabTo(name: string) {
  const pressTab = async () => {
    await page.keyboard.press("Tab");
    // A control goes by its `aria-label`, or else by its text. An input has no text content, so a
    // field is found by its label alone.
    return page.evaluate(() => {
      const element = document.activeElement ?? document.body;
      return element.getAttribute("aria-label") ?? element.textContent;
    });
  };
  const message = `"${name}" can't be reached with the keyboard.`;
  // Each poll presses Tab once more. The interval of 0 leaves out the pause between presses, and a
  // name that never comes up ends in the message at the timeout.
  await expect.poll(pressTab, { message, interval: 0 }).toBe(name);
  const isMarked = () =>
    page.evaluate(() => {
      // A solid outline or any shadow counts as a visible mark of the focus.
      const { outlineStyle, boxShadow } = getComputedStyle(document.activeElement ?? document.body);
      return outlineStyle === "solid" || boxShadow !== "none";
    });
  await expect.poll(isMarked).toBe(true);
}

/**
 * Comes back to the window until the page asks who is signed in, and answers that call. The page asks no
 * second time while an answer is still on its way.
 */
async function returnToWindow(): Promise<Request> {
  const calls: Request[] = [];
  const note = (request: Request) => {
    if (request.url() === accountCall) calls.push(request);
  };
  // Listens before the first focus event, so the call that this event causes can't be missed.
  page.on("request", note);
  const comeBack = async () => {
    await page.evaluate(() => void dispatchEvent(new Event("focus")));
    return calls;
  };
  await expect.poll(comeBack).not.toHaveLength(0);
  page.off("request", note);
  // The call may still be without its answer here. Callers that need one await `response()`, which
  // gives null if the request failed.
  return calls[0];
}

/**
 * Expects the login form to be shown, and doesn't wait for the outcome, so that wrong passwords
 * can be tried too.
 */
async function signIn(secret = password) {
  await page.getByPlaceholder("Enter your email address").fill(email);
  await page.getByPlaceholder("Enter your password").fill(secret);
  await page.keyboard.press("Enter");
}

async function signOut() {
  await button("ann").click();
  await page.getByRole("menuitem", { name: "Sign out" }).click();
  await button("Sign in").waitFor();
}

test("a new user registers and looks around with the keyboard alone", async () => {
  await button("Sign in").waitFor();
  await expect.poll(path).toBe("/dashboard/login");
  await tabTo("Sign up");
  await page.keyboard.press("Enter");
  await page.getByText("Sign up with email").waitFor();
  await tabTo("Enter your email address");
  await page.keyboard.type(email);
  await page.keyboard.press("Enter");

  await page.getByText("Create account").first().waitFor();
  // The page itself must have moved the focus into the code field, since the typing below goes to
  // whatever has it.
  await page.locator(":focus").and(page.getByPlaceholder("Verification code")).waitFor();
  const code = mailedCode();
  // A code of 123456 is typed as 12x3456, so the page has to drop the letter for the code to fit.
  await page.keyboard.type(`${code.slice(0, 2)}x${code.slice(2)}`);
  await tabTo("Password");
  await page.keyboard.type(password);
  await tabTo("Retype password");
  await page.keyboard.type(password);
  // Holds the answer back until `register()` is called, so the second Enter comes while the first
  // request is open. It must bring up the notice and not a second request, hence the count of 1
  // below.
  const register = application.service.control.holdNext("register");
  await page.keyboard.press("Enter");
  await page.keyboard.press("Enter");
  await page.getByText("is registering and try later").waitFor();
  register();

  await page.locator(":focus", { hasText: "OK" }).waitFor();
  expect(asked("register")).toBe(1);
  await page.keyboard.press("Enter");
  await button("Assets").waitFor();
  await tabTo("Assets");
  await page.keyboard.press("Enter");
  await expect.poll(path).toBe("/dashboard/asset");
  await tabTo("English");
  await page.keyboard.press("Enter");
  // The arrow key must wait until an item of the menu has the focus, or it would go elsewhere.
  await page.locator('[role="menuitem"]:focus').waitFor();
  await page.keyboard.press("ArrowDown");
  await page.locator(":focus", { hasText: "简体中文" }).waitFor();
  await page.keyboard.press("Enter");
  await button("首页").waitFor();
  // After the choice the focus must be back on the menu's button, which now bears the name of the
  // new language.
  await expect.poll(() => page.locator(":focus").textContent()).toBe("简体中文");
});

test("a language chosen in another window is there when it is left, and after the next start", async () => {
  await signUp(application, email);
  // The wait is set up before the window is opened, since an event that came earlier would be
  // lost.
  const opened = application.context.waitForEvent("page");
  await page.evaluate(() => void window.open("/dashboard"));
  const other = await opened;
  await other.getByRole("button", { name: "English" }).click();
  await other.getByRole("menuitem", { name: "简体中文" }).click();
  await other.getByRole("button", { name: "首页" }).waitFor();
  await other.close();
  // Stands for the return to the first window, which must take over the language without a reload.
  await page.evaluate(() => void dispatchEvent(new Event("focus")));
  await button("首页").waitFor();

  // The user is still signed in too.
  await application.close();
  await open();
  await button("首页").waitFor();
});

test("an address that no page has leads home with its query; a deep one stays", async () => {
  await signUp(application, email);
  const origin = new URL(page.url()).origin;
  await page.goto(`${origin}/dashboard/process/script-to-video?from=test`);
  await page.reload();
  await page.getByRole("button", { name: "Back to dashboard" }).waitFor();
  await expect.poll(path).toBe("/dashboard/process/script-to-video?from=test");
  await page.goto(`${origin}/dashboard/nothing/here?from=test`);
  await home().waitFor();
  await expect.poll(path).toBe("/dashboard?from=test");
});

test("a return to the window asks for the account; no answer changes nothing, a refusal signs out", async () => {
  await signUp(application, email);
  const answer = await (await returnToWindow()).response();
  expect(answer?.status()).toBe(200);
  // Aborts one call only, so the next return reaches the service again. The aborted one has no
  // response, hence the null.
  await page.route(accountCall, (route) => route.abort(), { times: 1 });
  expect(await (await returnToWindow()).response()).toBeNull();
  await button("Assets").click();
  await page.getByRole("tab", { name: "Drafts" }).waitFor();
  await expect.poll(path).toBe("/dashboard/asset");

  // `signUp` doesn't hand out the token, so it is read from the page's storage. Once it has
  // expired, the next account call is refused and the login page must appear.
  const token = await page.evaluate(() => localStorage.getItem("lumora-token"));
  application.service.expireToken(token ?? "");
  await returnToWindow();
  await button("Sign in").waitFor();
  await expect.poll(path).toBe("/dashboard/login");
  // The service on this machine answers without a network too.
  await page.evaluate(() => void dispatchEvent(new Event("offline")));
  await signIn();
  await home().waitFor();
});

test("who signs out but then stays for unsaved work is still signed in", async () => {
  await signUp(application, email);
  await page.evaluate(() => {
    // Makes the page ask before it is left. With `once` the listener is gone afterwards, so the
    // reload and the second sign-out aren't held up.
    addEventListener("beforeunload", (leave) => leave.preventDefault(), { once: true });
  });
  // Set up before the click that raises the question. Dismissing it means staying, and the promise
  // resolves once that is done.
  const question = new Promise<void>((resolve) => {
    page.once("dialog", (dialog) => void dialog.dismiss().then(resolve));
  });
  await button("ann").click();
  await page.getByRole("menuitem", { name: "Sign out" }).click();
  await question;
  // The 200 shows that staying has kept the sign-in; the reload then shows that the stored token
  // is still there.
  const answer = await (await returnToWindow()).response();
  expect(answer?.status()).toBe(200);
  await page.reload();
  await home().waitFor();
  await signOut();
  await signIn();
  await home().waitFor();
});

test("a start that the service doesn't answer says so, and goes on when it does", async () => {
  await signUp(application, email);
  const service = "http://localhost:7300/**";
  // Only the service is cut off. The page has another origin, so its reload still works.
  await page.route(service, (route) => route.abort());
  await page.reload();
  await button("Sign in").waitFor();
  const notice = page.getByText("The service can't be reached.");
  await notice.waitFor();
  await page.unroute(service);
  await returnToWindow();
  await home().waitFor();
  await notice.waitFor({ state: "detached" });
});

test("a forgotten password is reset by mail, and wrong ones are told apart", async () => {
  await signUp(application, email);
  await signOut();
  await button("Forgot your password?").click();
  await page.getByPlaceholder("Enter your email address").fill(email);
  await button("Send code").click();
  // The wrong code comes first. Both passwords then stay in their fields, so the second attempt
  // replaces the code alone.
  await page.getByPlaceholder("Verification code").fill("000000");
  const renewed = "Renewed-5678";
  await page.getByPlaceholder("Password", { exact: true }).click();
  await page.keyboard.type(renewed);
  // The password's rules are open, and leave the next field to the mouse.
  await page.getByText("Password should contain at least:").waitFor();
  // `click` waits until nothing covers the field, while `fill` would set it even under an overlay.
  await page.getByPlaceholder("Retype password").click();
  await page.keyboard.type(renewed);
  await button("Reset password").click();
  await page.getByText("Your verification code is incorrect").waitFor();

  // The password is set, but the sign-in that follows fails: only that is done again.
  application.service.control.refuseNext("login");
  await page.getByPlaceholder("Verification code").fill(mailedCode());
  await button("Reset password").click();
  const notice = page.getByText("register succ but login error:");
  // Under the mouse it would stay for good.
  await notice.hover();
  // Noted once the reset has gone through, so an unchanged count after the next Enter shows that
  // only the sign-in was repeated.
  const resets = asked("resetPwd");
  await page.getByPlaceholder("Retype password").press("Enter");
  await home().waitFor();
  await notice.waitFor({ state: "detached" });
  expect(asked("resetPwd")).toBe(resets);

  await signOut();
  await signIn();
  await page.getByText("Your password is incorrect").waitFor();
  await signIn(renewed);
  await home().waitFor();
});

test("an address that isn't admitted is led to the wait list, and from there back", async () => {
  await page.getByRole("link", { name: "Sign up" }).click();
  // Arranged before the address is sent, because it applies to the next request of this operation.
  application.service.control.refuseNext(
    "mail_validate_code",
    "MAIL_VALID_CODE_FAIL_MAIL_NOT_WHITE_LIST",
  );
  await page.getByPlaceholder("Enter your email address").fill("eve@example.org");
  await page.keyboard.press("Enter");
  const link = page.getByRole("link", { name: "Waitlist" });
  await link.waitFor();
  await page.keyboard.press("Tab");
  await page.locator(":focus").and(link).waitFor();
  // The refusal belonged to the earlier address, so typing another one must take the link away.
  await page.getByPlaceholder("Enter your email address").fill(email);
  await link.waitFor({ state: "detached" });

  await page.goto(new URL("/dashboard/wait-list?email=eve@example.org", page.url()).href);
  await page.getByRole("link", { name: "Lumora" }).click();
  await button("Sign in").waitFor();
});

test("Google's page leads back into the application, signed in only if the user agreed", async () => {
  // Cancel comes first, so the second round starts from the login page, still signed out.
  for (const answer of ["Cancel", "Allow"]) {
    await page.waitForFunction(() => "google" in window);
    await button("Continue with Google").click();
    // In the second round this also shows that the cancelled one sent nothing to the service.
    expect(asked("loginGoogle")).toBe(0);
    await button(answer).click();
    await page.waitForURL("https://lumora.internal/**");
  }
  await home().waitFor();
  expect(asked("loginGoogle")).toBe(1);
  await expect.poll(path).toBe("/dashboard");
});

test("in a browser WeChat signs in; an answer that nobody asked for does not", async () => {
  // Only in the application's own window is the page a desktop application.
  const server = await preview({
    build: { outDir: process.env.LUMORA_PAGE_FOLDER ?? "dist/page" },
    preview: { port: 0 },
  });
  onTestFinished(() => server.close());
  const address = new URL("/dashboard", server.resolvedUrls?.local[0]).href;

  // The page has never given out this state, so the code that comes with it must not be used.
  await page.goto(`${address}?code=stolen&state=weixin_guessed`);
  await button("WeChat").waitFor();
  // On this origin too, the guide to the campaigns would open in the middle.
  await page.evaluate(() => localStorage.setItem("first_visit_cny_guide", "true"));
  await expect.poll(path).toBe("/dashboard/login");
  await button("WeChat").click();
  // Covers the uninvited answer as well as the opening of WeChat's page: neither may have reached
  // the service.
  expect(asked("loginFederated")).toBe(0);
  await button("Allow").click();
  await home().waitFor();
  // Compares the whole address, so the code and state must be gone from the query too.
  await expect.poll(() => page.url()).toBe(address);

  // What is open over the page stays so while the window gets narrow.
  const captions = page.getByRole("dialog", { name: "AI Captions" });
  await button("AI Captions").click();
  await captions.waitFor();
  await page.setViewportSize({ width: 600, height: 800 });
  await home().waitFor({ state: "detached" });
  await captions.getByRole("button", { name: "Cancel" }).click();
  // At a width of 600 the sidebar is a dialog, which must close by itself once an entry is chosen.
  const sidebar = page.getByRole("dialog", { name: "Sidebar" });
  await button("Toggle Sidebar").click();
  await sidebar.getByRole("button", { name: "Assets" }).click();
  await page.getByRole("tab", { name: "Drafts" }).waitFor();
  await sidebar.waitFor({ state: "detached" });
});
