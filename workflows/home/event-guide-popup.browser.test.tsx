import type { ComponentType } from "react";
import { MemoryRouter, useLocation } from "react-router";
import { beforeEach, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { LStorage, loadOnUse } from "#app";
import { Dialog, DialogContent, DialogTitle } from "#ui";
import { show } from "#ui/testing";
import { EventGuidePopup } from "./event-guide-popup.tsx";

const Address = () => <output>{useLocation().pathname}</output>;
const visit = () =>
  show(
    <MemoryRouter>
      <Address />
      <EventGuidePopup />
    </MemoryRouter>,
  );
const visited = () => localStorage.getItem("first_visit_cny_guide");

beforeEach(() => {
  localStorage.clear();
  LStorage.setSwitchEnvGuideStatus();
});

test("a newcomer sees the guide until it was closed once", async () => {
  localStorage.setItem("first_visit_christmas_guide", "true");
  LStorage.setSwitchEnvGuideStatus(false);
  const leave = visit();
  await new Promise((resolve) => setTimeout(resolve, 2500));
  await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();
  LStorage.setSwitchEnvGuideStatus();
  await expect.element(page.getByRole("dialog")).toBeVisible();
  expect(visited()).toBeNull();
  await userEvent.keyboard("{Escape}");
  await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();
  expect(visited()).toBe("true");
  expect(localStorage.getItem("first_visit_christmas_guide")).toBeNull();
  leave();

  visit();
  await new Promise((resolve) => setTimeout(resolve, 2500));
  await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();
});

test("the guide waits until the user has closed what is open, or is still loading", async () => {
  visit();
  let arrive = (_: ComponentType) => {};
  const script = new Promise<ComponentType>((resolve) => {
    arrive = resolve;
  });
  const Upload = loadOnUse(() => script);
  const close = show(<Upload />);
  const guide = page.getByRole("dialog", { name: "More Tools" });
  await new Promise((resolve) => setTimeout(resolve, 2500));
  await expect.element(guide).not.toBeInTheDocument();
  arrive(() => (
    <Dialog open>
      <DialogContent aria-describedby={undefined}>
        <DialogTitle>Upload</DialogTitle>
      </DialogContent>
    </Dialog>
  ));
  await expect.element(page.getByRole("dialog", { name: "Upload" })).toBeVisible();
  await new Promise((resolve) => setTimeout(resolve, 2500));
  await expect.element(guide).not.toBeInTheDocument();
  close();
  await expect.element(guide).toBeVisible();
});

test("the guide leads to the campaign that it shows", async () => {
  visit();
  await userEvent.click(page.getByRole("button", { name: "Go to slide 2" }));
  await userEvent.click(page.getByRole("button", { name: "Try Now" }).last());
  await expect.element(page.getByText("/events/valentine")).toBeVisible();
  expect(visited()).toBe("true");
});
