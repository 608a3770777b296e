/*
 * Checks by height which size wins when a group and its item name different ones, or when the item
 * stands in a bare Radix group.
 */
import { ToggleGroup as Primitive } from "radix-ui";
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { show } from "./testing/show.tsx";
import { ToggleGroup, ToggleGroupItem } from "./toggle-group.tsx";

test("an item takes its size from its group, and chooses only where the group leaves it open", async () => {
  show(
    <>
      <ToggleGroup type="single" size="sm">
        <ToggleGroupItem value="a" size="lg">
          Group
        </ToggleGroupItem>
      </ToggleGroup>
      <ToggleGroup type="single">
        <ToggleGroupItem value="a" size="lg">
          Own
        </ToggleGroupItem>
      </ToggleGroup>
      <Primitive.Root type="single">
        <ToggleGroupItem value="a" size="lg">
          Alone
        </ToggleGroupItem>
      </Primitive.Root>
    </>,
  );
  const heightOf = (name: string) =>
    page.getByRole("radio", { name }).element().getBoundingClientRect().height;
  // "Group" takes the group's `sm`, "Own" keeps its `lg`, and "Alone" gets the context's `default`
  // in spite of its `lg`.
  expect(["Group", "Own", "Alone"].map(heightOf)).toEqual([32, 40, 36]);
});
