import { expect, test } from "vitest";
import { fillPath, operations } from "./index.ts";

test("a value of a path stays one part of it", () => {
  const fill = (projectId: string) =>
    new URL(fillPath("projects/:projectId/exports", { projectId }), "http://service/").pathname;
  expect(fill("42")).toBe("/projects/42/exports");
  expect(fill("../account?x#y")).toBe("/projects/..%2Faccount%3Fx%23y/exports");
  expect(fill("%2e%2e")).toBe("/projects/%252e%252e/exports");
  for (const refused of ["", ".", ".."]) expect(() => fill(refused)).toThrow("projectId");
});

test("no two operations answer to the same request", () => {
  const requests = Object.values(operations).map(
    ({ method, path }) => `${method} ${path.replace(/:\w+/g, ":")}`,
  );
  expect(new Set(requests).size).toBe(requests.length);
});
