import { afterEach, expect, it, vi } from "vitest";
import { logger } from "../util/log.ts";
import { BlockmereInitOptionDefault } from "./init-options.ts";

afterEach(() => vi.restoreAllMocks());

it("locates files by the map, else behind the prefix", () => {
  const plain = new BlockmereInitOptionDefault();
  expect(plain.locateFile("blockmere.wasm")).toMatch(/^https:.*blockmere\.wasm\.1\.1\.11/);
  expect(plain.locateFile("fonts/a.ttf")).toBe("/fonts/a.ttf");

  const own = { "blockmere-worker": "engine/worker.js", "a.ttf": "https://fonts.example/a.ttf" };
  const options = new BlockmereInitOptionDefault("/app/", own);
  Object.assign(options, { pathPrefix: 5, pathMapping: "none" });
  expect(options.locateFile("blockmere-worker")).toBe("/app/engine/worker.js");
  expect(options.locateFile("a.ttf")).toBe("https://fonts.example/a.ttf");
  expect(options.locateFile("blockmere.wasm")).toMatch(/^https:/);
  expect(own, "the caller's own record").not.toHaveProperty("blockmere.wasm");
});

it("sends the engine's output to the log at the level that each line names", () => {
  const options = new BlockmereInitOptionDefault();
  const lines: string[] = [];
  const channels = ["d", "i", "w", "e"] as const;
  for (const level of channels)
    vi.spyOn(logger, level).mockImplementation((_tag, text) => void lines.push(`${level} ${text}`));
  options.print(" [W] slow \n\n[X] odd\n[D]\nplain");
  options.printErr("[I]started\nbroken");
  expect(lines).toEqual(["w slow", "i [X] odd", "i [D]", "i plain", "i started", "e broken"]);
});
