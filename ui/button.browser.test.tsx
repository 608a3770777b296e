/*
 * Renders buttons in a browser and presses them by keyboard and mouse, watching which presses
 * reach onClick. The tests go from plain keys, on a button alone and on one that opens a menu, to
 * the loading and disabled states, and end with a link standing in the button's place. Each test
 * draws its own markup with show and then finds it again by role.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { Button } from "./button.tsx";
import { DropdownMenu, DropdownMenuContent, DropdownMenuTrigger } from "./dropdown-menu.tsx";
import { show } from "./testing/show.tsx";

test("Enter presses a button, Space never does", async () => {
  const press = vi.fn();
  show(<Button onClick={press}>Export</Button>);
  await expect.element(page.getByRole("button")).toBeVisible();
  // Tab puts the focus on the button, as keys go to the focused element. The Enter that follows
  // proves the focus was there, so the silence after Space means something.
  await userEvent.keyboard("{Tab}{ }");
  expect(press).not.toHaveBeenCalled();
  await userEvent.keyboard("{Enter}");
  expect(press).toHaveBeenCalledOnce();
});

test("Enter opens the menu of a button, Space does not", async () => {
  show(
    <DropdownMenu>
      <DropdownMenuTrigger asChild>
        <Button>Menu</Button>
      </DropdownMenuTrigger>
      <DropdownMenuContent>Copy</DropdownMenuContent>
    </DropdownMenu>,
  );
  const trigger = page.getByRole("button");
  await expect.element(trigger).toBeVisible();
  await userEvent.keyboard("{Tab}{ }");
  // The attribute is checked before Enter is sent, so a menu opened by Space can't pass for one
  // opened by Enter.
  await expect.element(trigger).toHaveAttribute("aria-expanded", "false");
  await userEvent.keyboard("{Enter}");
  await expect.element(page.getByRole("menu")).toBeVisible();
});

test("a loading button can't be pressed, whatever its caller says about disabled", async () => {
  const press = vi.fn();
  show(
    <Button loading disabled={false} onClick={press}>
      Export
    </Button>,
  );
  const button = page.getByRole("button");
  await expect.element(button).toBeDisabled();
  button.element().focus();
  await userEvent.keyboard("{Enter}");
  // Without force the click would wait for the button to become enabled and time out.
  await userEvent.click(button, { force: true });
  expect(press).not.toHaveBeenCalled();
});

test("a link that looks like a button can be disabled too", async () => {
  const press = vi.fn();
  show(
    <Button asChild disabled onClick={press}>
      <a href="#export">Export</a>
    </Button>,
  );
  const link = page.getByRole("link", { name: "Export" });
  await userEvent.click(link, { force: true });
  link.element().focus();
  await userEvent.keyboard("{Enter}");
  expect(press).not.toHaveBeenCalled();
  // A silent handler alone wouldn't show that the link was not followed; the unchanged hash does.
  expect(location.hash).not.toBe("#export");
});

test("the single child takes the button's place, and the caller's classes win", async () => {
  show(
    <Button asChild variant="brand" className="h-20 rounded-none">
      <a href="#export">Export</a>
    </Button>,
  );
  const link = page.getByRole("link", { name: "Export" });
  // h-20 is 20 × 0.25rem, or 80px at a root size of 16px, in place of the 36px of the default h-9.
  await expect.element(link).toHaveStyle({ height: "80px", borderRadius: "0px" });
  expect(page.getByRole("button").elements()).toEqual([]);
});
