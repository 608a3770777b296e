import { afterEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { accountInfoAtom } from "#app";
import { store } from "#app/store";
import { undo } from "../../state/history.ts";
import { captions, filmLength, openPanel, press, textOf } from "../testing/open-panel.tsx";

const fillerWords = () => store.get(accountInfoAtom)?.user_preferences.fillerwords;

function signIn(...fillerwords: string[]) {
  store.set(accountInfoAtom, {
    id: "1",
    email: "ada@example.com",
    nickname: "Ada",
    head_url: "",
    user_preferences: { fillerwords, hotwords: ["Lumora"] },
  });
}

afterEach(() => store.set(accountInfoAtom, null));

test("silences and filler words go at once", async () => {
  signIn("um", "you know");
  openPanel("so um we went 1200 you know", "down um there 700");
  await press("Smart trim");
  await expect.element(page.getByText("1 silence (1.2 seconds) can be removed")).toBeVisible();
  // With the short silences that go along.
  await expect.element(page.getByText("3 filler words (2.0 seconds) can be removed")).toBeVisible();
  await expect.element(page.getByText("1 / 4")).toBeVisible();
  await userEvent.click(page.getByRole("checkbox", { name: "Silences" }));
  await press("Remove");
  expect(captions()).toEqual(["so we went", "down there"]);
  await expect.element(page.getByText("0 / 0").first()).toBeVisible();
  await expect.element(page.getByText("Removed successfully!")).toBeVisible();
  undo();
  expect(filmLength()).toBeCloseTo(6.4);
});

test("filler words that are added one right after the other are all chosen", async () => {
  signIn("um");
  openPanel("so um like that");
  await press("Smart trim");
  let store = () => {};
  const stored = new Promise<void>((resolve) => {
    store = resolve;
  });
  vi.spyOn(globalThis, "fetch").mockImplementation(() => stored.then(() => Response.json(null)));
  await userEvent.click(page.getByRole("combobox"));
  for (const word of ["like", "that"]) {
    await userEvent.fill(page.getByRole("textbox", { name: "Add" }), word);
    await userEvent.keyboard("{Enter}");
  }
  store();
  await expect.element(page.getByText("3 filler words", { exact: false })).toBeVisible();
});

test("the list of filler words keeps what the service has stored", async () => {
  signIn("um");
  openPanel("so um like that");
  await press("Smart trim");
  const service = vi.spyOn(globalThis, "fetch").mockImplementation(async () => {
    return Response.json({ detail: { code: "SERVICE_FAILED", msg: "" } }, { status: 500 });
  });
  await userEvent.click(page.getByRole("combobox"));
  await press("View All");
  await userEvent.fill(page.getByRole("textbox", { name: "Enter word" }), " like ");
  await press("Add");
  await userEvent.click(textOf("um").last());
  await userEvent.fill(page.getByRole("textbox", { name: "Enter word" }).last(), "umm");
  await userEvent.keyboard("{Enter}");
  await press("Save");
  // Nothing that was typed is lost.
  await expect.element(page.getByRole("button", { name: "Save" })).toBeEnabled();
  await expect.element(page.getByRole("button", { name: "umm", exact: true })).toBeVisible();
  expect(fillerWords()).toEqual(["um"]);

  // Nor what is typed while they are stored.
  let answer = () => {};
  service.mockImplementation(
    () =>
      new Promise((resolve) => {
        answer = () => resolve(Response.json(null));
      }),
  );
  await press("Save");
  await userEvent.fill(page.getByRole("textbox", { name: "Enter word" }), "so");
  await press("Add");
  await expect.poll(() => service).toHaveBeenCalledTimes(2);
  answer();
  await expect.poll(fillerWords).toEqual(["like", "umm"]);

  service.mockImplementation(async () => Response.json(null));
  await press("Save");
  await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();
  expect(fillerWords()).toEqual(["so", "like", "umm"]);
  expect(store.get(accountInfoAtom)?.user_preferences.hotwords).toEqual(["Lumora"]);
  expect(service).toHaveBeenCalledTimes(3);
});
