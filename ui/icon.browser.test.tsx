/*
 * Draws two icons twice each and checks the single copies of their shapes and colours that the
 * drawings share in the page.
 */
import { expect, test } from "vitest";
import { Icon, QIconComponent } from "./icon.tsx";
import type { VectorIcon } from "./icons/registry.ts";
import { getRootRules, getRootSVG } from "./icons/runtime.ts";
import { show } from "./testing/show.tsx";

/**
 * Unlike the icons of the registry, this one has a dark colour, which the `-dual` class and the
 * dark rule need.
 */
const sun: VectorIcon = [0, "test_sun", '<circle cx="512" cy="512" r="400"/>', "red", "gold"];

test("an icon's shapes enter the page once, however often it is drawn", async () => {
  show(
    <div data-testid="icons">
      <QIconComponent name="lumora_common_system_close" />
      <QIconComponent name="lumora_common_system_close" size={16} style={{ width: 20 }} />
      <Icon config={sun} size="1.5em" />
      <Icon config={sun} darkMode={false} className="own" />
    </div>,
  );
  const drawings = () => [...document.querySelectorAll<SVGElement>("[data-testid=icons] > svg")];
  await expect.poll(drawings).toHaveLength(4);

  expect(getRootSVG().querySelectorAll("#svg-lumora_common_system_close")).toHaveLength(1);
  expect(getRootSVG().querySelectorAll("#svg-test_sun")).toHaveLength(1);
  // The second icon's own width of 20 wins over its size of 16, which still sets the height. The
  // fourth has no size and gets no inline length.
  expect(drawings().map(({ style }) => [style.width, style.height])).toEqual([
    ["24px", "24px"],
    ["20px", "16px"],
    ["1.5em", "1.5em"],
    ["", ""],
  ]);
  expect(drawings()[2]?.getAttribute("class")).toBe("svgfont svg-test_sun svg-test_sun-dual");
  expect(drawings()[3]?.getAttribute("class")).toBe("svgfont svg-test_sun own");

  // The dark block must stay last to win over plain rules of equal weight. Its one rule is the
  // sun's.
  const [sheet, darkIndex, darkBlock, darkRuleCount] = getRootRules();
  expect(sheet.cssRules[darkIndex]).toBe(darkBlock);
  expect(darkIndex).toBe(sheet.cssRules.length - 1);
  expect(darkRuleCount).toBe(1);
  const rules = [...sheet.cssRules].filter((rule) => rule.cssText.startsWith(".svg-test_sun"));
  expect(rules).toHaveLength(1);
});
