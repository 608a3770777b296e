import { createElement } from "react";
import { expect, test } from "vitest";
import { renderSpans } from "./rich.ts";

const b = (content: unknown) => createElement("b", { title: JSON.stringify(content) });

test("hands spans to their handlers", () => {
  expect(renderSpans("Create <b>Viral</b> Videos", { b })).toEqual([
    "Create ",
    createElement("b", { key: 1, title: '"Viral"' }),
    " Videos",
  ]);
  // An empty span is a slot for the handler to fill.
  expect(renderSpans("<b></b>", { b: (content) => `[${content}]` })).toEqual(["[]"]);
  // A span inside another reaches the outer handler as a piece.
  const handlers = { i: (content: unknown) => JSON.stringify(content), b: () => "inner" };
  expect(renderSpans("<i>x <b>y</b></i>", handlers)).toEqual(['["x ","inner"]']);
});

test.each([
  ["a <b>c</b>", {}, "a <b>c</b>"],
  ["plain", { b }, "plain"],
  ["two <b>li\nnes</b>", { b }, "two <b>li\nnes</b>"],
  ["an <i>unknown</i> name", { b }, ["an ", "unknown", " name"]],
  ["<constructor>x</constructor>", { b }, ["x"]],
])("leaves %j without handled spans as text", (text, handlers, shown) => {
  expect(renderSpans(text, handlers)).toEqual(shown);
});
