/*
 * Checks in a real browser that a dropdown menu and a select return the focus to their trigger
 * after a choice, and that the focus ring shows only when the keyboard made that choice. Both
 * widgets run through the same steps: a choice by mouse, then one by Enter.
 */
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from "./dropdown-menu.tsx";
import { Select, SelectContent, SelectItem, SelectTrigger, SelectValue } from "./select.tsx";
import { show } from "./testing/show.tsx";

const menu = (
  <DropdownMenu>
    <DropdownMenuTrigger>Speed</DropdownMenuTrigger>
    <DropdownMenuContent>
      <DropdownMenuItem>Double</DropdownMenuItem>
    </DropdownMenuContent>
  </DropdownMenu>
);
const list = (
  <Select>
    <SelectTrigger aria-label="Speed">
      <SelectValue placeholder="Speed" />
    </SelectTrigger>
    <SelectContent>
      <SelectItem value="2">Double</SelectItem>
    </SelectContent>
  </Select>
);

test.each([
  {
    name: "a menu",
    widget: menu,
    trigger: page.getByRole("button"),
    entry: page.getByRole("menuitem"),
  },
  {
    name: "a list",
    widget: list,
    trigger: page.getByRole("combobox"),
    entry: page.getByRole("option"),
  },
])(
  "after a choice from $name the focus is back, with a ring for the keyboard alone",
  async (one) => {
    const { widget, trigger, entry } = one;
    // A function, since the style must be read anew after each choice.
    const ring = () => getComputedStyle(trigger.element()).outlineStyle;
    show(widget);
    await trigger.click();
    await entry.click();
    await expect.element(trigger).toHaveFocus();
    expect(ring()).toBe("none");

    // The trigger still has the focus, so Enter opens the widget again.
    await userEvent.keyboard("{Enter}");
    // Without this wait the second Enter could still go to the trigger.
    await expect.element(entry).toHaveFocus();
    await userEvent.keyboard("{Enter}");
    await expect.element(trigger).toHaveFocus();
    expect(ring()).toBe("solid");
  },
);
