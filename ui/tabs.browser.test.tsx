/*
 * Checks in a real browser that the marker of the tabs comes to rest on the active tab. Marker and
 * tab are both measured as a rounded pair of left edge and width, and the marker is polled because
 * it gets there by an animation.
 */
import { useState } from "react";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { switchLocale, useTranslation } from "#i18n";
import { Popover, PopoverContent, PopoverTrigger } from "./popover.tsx";
import { Tabs, TabsList, TabsTrigger } from "./tabs.tsx";
import { show } from "./testing/show.tsx";

/**
 * A string matches part of the name, whatever its case, so "picture" finds the tab "A picture of
 * your own".
 */
const tab = (name: string) => page.getByRole("tab", { name });

/** The marker is the list's only part that is hidden from screen readers. */
function markerBox() {
  // Without a marker the answer is [0, 0], which equals no visible tab, so the poll fails with a
  // plain difference.
  const marker = page.getByRole("tablist").element().querySelector('[aria-hidden="true"]');
  const { left = 0, width = 0 } = marker?.getBoundingClientRect() ?? {};
  return [Math.round(left), Math.round(width)];
}

/**
 * `inset` is taken off at both sides: a tab at 100 with a width of 80 and an inset of 12 gives
 * [112, 56].
 */
function boxOf(name: string, inset = 0) {
  const { left, width } = tab(name).element().getBoundingClientRect();
  return [Math.round(left + inset), Math.round(width - 2 * inset)];
}

function Example({ style }: { style?: "gradient-bottom" }) {
  const { t } = useTranslation();
  const [value, setValue] = useState("one");
  return (
    <Tabs value={value} onValueChange={setValue}>
      <TabsList style={style}>
        <TabsTrigger value="one">One</TabsTrigger>
        <TabsTrigger value="next">{t("Select All")}</TabsTrigger>
        <TabsTrigger value="three">Three</TabsTrigger>
      </TabsList>
      <button type="button" onClick={() => setValue("three")}>
        Jump
      </button>
    </Tabs>
  );
}

test("the marker follows whoever chooses a tab, and its label", async () => {
  show(<Example />);
  await expect.poll(markerBox).toEqual(boxOf("One"));
  await tab("Select All").click();
  await expect.poll(markerBox).toEqual(boxOf("Select All"));
  // The click has left the focus on the middle tab, so the arrow key goes on from there.
  await userEvent.keyboard("{ArrowRight}");
  await expect.element(tab("Three")).toHaveAttribute("aria-selected", "true");
  await expect.poll(markerBox).toEqual(boxOf("Three"));
  await userEvent.keyboard("{Home}");
  await expect.poll(markerBox).toEqual(boxOf("One"));
  // Here the owner changes the value, and no tab is touched.
  await page.getByRole("button", { name: "Jump" }).click();
  await expect.poll(markerBox).toEqual(boxOf("Three"));
  // The middle label changes its width, which moves "Three" although the active tab stays the
  // same. The marker has to move along without any new choice.
  switchLocale("zh");
  await expect.element(tab("全选")).toBeVisible();
  await expect.poll(markerBox).toEqual(boxOf("Three"));
});

test("the bar spans the text of its tab only", async () => {
  show(<Example style="gradient-bottom" />);
  await tab("Three").click();
  // 12 pixels are the side padding `px-3` of a trigger.
  await expect.poll(markerBox).toEqual(boxOf("Three", 12));
});

test("the marker fits its tab in a panel that grows while it opens", async () => {
  show(
    <Popover>
      <PopoverTrigger>Background</PopoverTrigger>
      <PopoverContent>
        <Tabs defaultValue="picture">
          <TabsList>
            <TabsTrigger value="colour">One of many colours</TabsTrigger>
            <TabsTrigger value="picture">A picture of your own</TabsTrigger>
          </TabsList>
        </Tabs>
      </PopoverContent>
    </Popover>,
  );
  await page.getByRole("button").click();
  await expect.element(tab("picture")).toBeVisible();
  // The tab's box on screen is final only once the opening animation is over, so both boxes are
  // compared after that.
  await Promise.all(document.getAnimations().map((animation) => animation.finished));
  await expect.poll(markerBox).toEqual(boxOf("picture"));
});
