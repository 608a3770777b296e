import { expect, test } from "vitest";
import { completeNotices } from "./licence-notices.ts";

test("packages that come without the text of their licence get it, with their author", () => {
  const permission = "Permission is hereby granted, free.\n\nNO WARRANTY FOR THE SOFTWARE.";
  const whole = `## whole - 1.0.0 (MIT)\n\nCopyright (c) Ann\n\n${permission}\n`;
  const other = "## other - 1.0.0 (ISC)\n\nOther terms\n";
  const notices = ["## first - 2.0.0 (MIT)\n", whole, "## @a/b - 3.1.0 (MIT)\n", other].join("\n");
  const completed = completeNotices(`${notices}\n## last - 1.0.0 (MIT)\n`, (name) => `of ${name}`);
  const added = (name: string) => `Copyright (c) of ${name}\n\n${permission}\n`;
  expect(
    completed
      .split(/^## .*\n\n/m)
      .slice(1)
      .map((text) => text.trim()),
  ).toEqual(
    [
      added("first"),
      `Copyright (c) Ann\n\n${permission}`,
      added("@a/b"),
      "Other terms",
      added("last"),
    ].map((text) => text.trim()),
  );
});
