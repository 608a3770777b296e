/*
 * Checks that each listed pair of text and surface has a contrast of at least 4.5 to 1 in both
 * themes. The browser resolves the theme's variables on a probe element, and the pairs that fall
 * short are collected, so a failure names them all.
 */
import { expect, test } from "vitest";
import "./theme.css";

const surfaces = ["--background", "--neutral-1", "--neutral-2", "--neutral-3"];
const texts = ["--foreground", "--foreground-secondary", "--foreground-tertiary"];
const signals = ["--brand", "--negative", "--positive", "--warning"];
const pairs = [
  ...[...texts, ...signals].flatMap((text) => surfaces.map((surface) => [text, surface])),
  ["--brand-foreground", "--brand"],
  ["--brand-foreground", "--brand-hover"],
  ["--brand-foreground", "--gradient-from"],
  ["--brand-foreground", "--gradient-to"],
  ["--primary-foreground", "--primary"],
  ["white", "--negative-fill"],
  ["white", "--negative-fill-hover"],
];

function luminance(probe: HTMLElement, colour = "") {
  probe.style.color = colour.startsWith("--") ? `var(${colour})` : colour;
  // Relies on the computed form `rgb(r, g, b)`, since each run of digits is taken for a channel
  // from 0 to 255.
  const [red = 0, green = 0, blue = 0] = (getComputedStyle(probe).color.match(/\d+/g) ?? [])
    .map((part) => Number(part) / 255)
    .map((part) => (part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4));
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

test.each(["dark", "light"])("every text of the %s theme can be read", (theme) => {
  const probe = document.body.appendChild(document.createElement("div"));
  probe.className = theme;
  const faint = pairs.filter(([text, surface]) => {
    // Sorting makes the order within a pair irrelevant. White and black give 1.05 / 0.05 = 21.
    const [darker = 0, lighter = 0] = [luminance(probe, text), luminance(probe, surface)].sort(
      (a, b) => a - b,
    );
    return (lighter + 0.05) / (darker + 0.05) < 4.5;
  });
  probe.remove();
  expect(faint).toEqual([]);
});
