/*
 * Checks that the language hint holds back while a dialog is open and appears once it is gone.
 */
import { MemoryRouter } from "react-router";
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { Dialog, DialogContent, DialogTitle, SidebarProvider } from "#ui";
import { show } from "#ui/testing";
import { LanguageItem } from "./language-item.tsx";

test("the hint on languages waits until the user has closed what is open", async () => {
  // Without a stored flag this counts as a first visit, so the hint is due.
  localStorage.clear();
  const close = show(
    <Dialog open>
      <DialogContent aria-describedby={undefined}>
        <DialogTitle>Upload</DialogTitle>
      </DialogContent>
    </Dialog>,
  );
  await expect.element(page.getByRole("dialog", { name: "Upload" })).toBeVisible();
  show(
    <MemoryRouter>
      <SidebarProvider>
        <LanguageItem />
      </SidebarProvider>
    </MemoryRouter>,
  );
  const hint = page.getByText("You can switch languages and sites here.");
  // The check for absence would pass at once, so a hint that came too early gets half a second to
  // show itself.
  await new Promise((resolve) => setTimeout(resolve, 500));
  await expect.element(hint).not.toBeInTheDocument();
  close();
  await expect.element(hint).toBeVisible();
});
