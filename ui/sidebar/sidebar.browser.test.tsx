import { useState } from "react";
import { beforeEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { show } from "../testing/show.tsx";
import { SidebarMenu, SidebarMenuButton, SidebarMenuItem } from "./menu.tsx";
import { Sidebar, SidebarTrigger } from "./sidebar.tsx";
import { SidebarProvider } from "./state.tsx";

const home = page.getByRole("button", { name: "Home" });
const toggle = page.getByRole("button", { name: "Toggle Sidebar" });
const onToggle = vi.fn();

function Layout({ collapsible }: { collapsible?: "icon" }) {
  const [open, setOpen] = useState(true);
  return (
    <SidebarProvider open={open}>
      <Sidebar collapsible={collapsible}>
        <SidebarMenu>
          <SidebarMenuItem>
            <SidebarMenuButton tooltip="Go home">
              <span>Home</span>
            </SidebarMenuButton>
          </SidebarMenuItem>
        </SidebarMenu>
      </Sidebar>
      <main>
        <SidebarTrigger onClick={onToggle} />
        <button type="button" onClick={() => setOpen(!open)}>
          Other page
        </button>
      </main>
    </SidebarProvider>
  );
}

const pageLeft = () => document.querySelector("main")?.getBoundingClientRect().left;

beforeEach(() => page.viewport(1200, 700));

test("opens and closes by the page and by the user, and leaves nothing in reach", async () => {
  show(<Layout />);
  await expect.element(home).toBeVisible();
  expect(pageLeft()).toBe(240);
  const otherPage = page.getByRole("button", { name: "Other page" });
  await otherPage.click();
  await expect.poll(pageLeft).toBe(0);
  await expect.element(home).not.toBeInTheDocument();
  await toggle.click();
  expect(onToggle).toHaveBeenCalledOnce();
  await expect.poll(pageLeft).toBe(240);
  await otherPage.click();
  await expect.element(home).toBeVisible();
});

test("an entry explains itself only where its text is cut off", async () => {
  show(<Layout collapsible="icon" />);
  const tooltip = page.getByRole("tooltip");
  await home.hover();
  await new Promise((done) => setTimeout(done, 600));
  await expect.element(tooltip).not.toBeInTheDocument();
  await toggle.click();
  await expect.poll(pageLeft).toBe(48);
  await home.hover();
  await expect.element(tooltip).toHaveTextContent("Go home");
});

test("a narrow window shows it as a sheet", async () => {
  await page.viewport(600, 700);
  show(<Layout />);
  await expect.element(home).not.toBeInTheDocument();
  await toggle.click();
  await expect.element(page.getByRole("dialog")).toBeVisible();
  await expect.element(home).toBeVisible();
  await expect.element(page.getByRole("button", { name: "Close" })).not.toBeInTheDocument();
});
