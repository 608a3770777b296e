/*
 * Checks that RequireAuth replaces the pages below it when the account changes. The token in
 * LStorage decides which account the stubbed server returns, so setting "eve" in place of "ann"
 * plays the other window, and a visibility event starts the new check.
 */
import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { useState } from "react";
import { MemoryRouter, Route, Routes } from "react-router";
import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { show } from "#ui/testing";
import { LStorage } from "../storage.ts";
import { accountInfoAtom, store } from "../store.ts";
import { RequireAuth } from "./require-auth.tsx";

afterEach(() => {
  vi.unstubAllGlobals();
  LStorage.removeBearer();
  store.set(accountInfoAtom, null);
});

/** Holds what it found when it was opened, as the pages do. */
function PageOfAccount() {
  // Read once at mount. The text can change only if the page is mounted anew, so a mere new render
  // would leave ann's address standing.
  const [email] = useState(() => store.get(accountInfoAtom)?.email);
  return <p>Projects of {email}</p>;
}

test("when another window signs in somebody else, nobody sees the former user's pages", async () => {
  vi.stubGlobal("fetch", async () => {
    const id = LStorage.getBearer();
    return Response.json({ id, email: `${id}@example.org`, nickname: "", user_preferences: {} });
  });
  LStorage.setBearer("ann");
  show(
    <QueryClientProvider client={new QueryClient()}>
      <MemoryRouter>
        <Routes>
          <Route element={<RequireAuth />}>
            <Route path="/" element={<PageOfAccount />} />
          </Route>
        </Routes>
      </MemoryRouter>
    </QueryClientProvider>,
  );
  await expect.element(page.getByText("Projects of ann@example.org")).toBeVisible();

  LStorage.setBearer("eve");
  // It has to bubble, as the query library listens on the window by default.
  document.dispatchEvent(new Event("visibilitychange", { bubbles: true }));
  await expect.element(page.getByText("Projects of eve@example.org")).toBeVisible();
});
