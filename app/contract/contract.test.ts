/*
 * Checks the filling of paths, the uniqueness of the table's requests and the password rules, all
 * without a service.
 */
import { expect, test } from "vitest";
import { checkRegisterPwd, fillPath, operations, PWD_MAX_LEN } from "./index.ts";

test("a value of a path stays one part of it", () => {
  // `URL` resolves dot segments, also those written "%2e%2e", so a value encoded too little would
  // show as a changed path.
  const fill = (projectId: string) =>
    new URL(fillPath("projects/:projectId/exports", { projectId }), "http://service/").pathname;
  expect(fill("42")).toBe("/projects/42/exports");
  expect(fill("../account?x#y")).toBe("/projects/..%2Faccount%3Fx%23y/exports");
  expect(fill("%2e%2e")).toBe("/projects/%252e%252e/exports");
  for (const refused of ["", ".", ".."]) expect(() => fill(refused)).toThrow("projectId");
});

test("no two operations answer to the same request", () => {
  // Names are blanked, because "a/:id" and "a/:key" match the same addresses.
  const requests = Object.values(operations).map(
    ({ method, path }) => `${method} ${path.replace(/:\w+/g, ":")}`,
  );
  expect(new Set(requests).size).toBe(requests.length);
});

// The fifth password has 3 + 30 = 33 characters, one above the maximum.
test.each([
  ["Abcdefg1", [true, true, true]],
  ["abcdefgh", [false, true, true]],
  ["Abc defg1", [true, false, true]],
  ["Ab1!", [true, true, false]],
  [`Aa1${"x".repeat(PWD_MAX_LEN - 2)}`, [true, true, false]],
  ["", [false, false, false]],
])("the password %j meets the rules %j", (password, rules) => {
  expect(checkRegisterPwd(password)).toEqual(rules);
});
