import { useState } from "react";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { MultiSelect, type MultiSelectProps } from "./multi-select.tsx";
import { Progress } from "./progress.tsx";
import { Select, SelectContent, SelectItem, SelectTrigger, SelectValue } from "./select.tsx";
import { Skeleton } from "./skeleton.tsx";
import { Slider } from "./slider.tsx";
import { Caller } from "./testing/caller.tsx";
import { show } from "./testing/show.tsx";

test("a select is opened, walked and closed by the keyboard", async () => {
  const choose = vi.fn();
  show(
    <Select onValueChange={choose}>
      <SelectTrigger>
        <SelectValue placeholder="Choose one" />
      </SelectTrigger>
      <SelectContent>
        <SelectItem value="en">English</SelectItem>
        <SelectItem value="de" disabled>
          Deutsch
        </SelectItem>
        <SelectItem value="zh">中文</SelectItem>
      </SelectContent>
    </Select>,
  );
  const trigger = page.getByRole("combobox");
  await expect.element(trigger).toHaveTextContent("Choose one");
  await userEvent.keyboard("{Tab}{Enter}");
  await expect.element(page.getByRole("option", { name: "English" })).toHaveFocus();
  await userEvent.keyboard("{ArrowDown}");
  await expect.element(page.getByRole("option", { name: "中文" })).toHaveFocus();
  await userEvent.keyboard("{Enter}");
  await expect.element(trigger).toHaveTextContent("中文");
  expect(choose.mock.calls).toEqual([["zh"]]);
  await expect.element(trigger).toHaveFocus();
});

test("a long list stays inside a low window", async () => {
  await page.viewport(600, 300);
  show(
    <Select open>
      <SelectTrigger className="mt-30">
        <SelectValue placeholder="Choose one" />
      </SelectTrigger>
      <SelectContent>
        {[..."abcdefghijklmnopqrstuvwxyz"].map((speaker) => (
          <SelectItem key={speaker} value={speaker}>
            Speaker {speaker}
          </SelectItem>
        ))}
      </SelectContent>
    </Select>,
  );
  const list = page.getByRole("listbox");
  await expect.element(list).toBeVisible();
  const isInside = () => {
    const { top, bottom } = list.element().getBoundingClientRect();
    return top >= 0 && bottom <= innerHeight;
  };
  await expect.poll(isInside).toBe(true);
});

function Words(props: Partial<MultiSelectProps>) {
  const [value, setValue] = useState(["um"]);
  const [isOpen, setOpen] = useState(false);
  return (
    <MultiSelect
      options={["um", "uh", "like"].map((word) => ({ label: word, value: word }))}
      value={value}
      onChange={setValue}
      open={isOpen}
      onOpenChange={setOpen}
      {...props}
    />
  );
}

test("several options are chosen by mouse or keyboard while the list stays open", async () => {
  const remove = vi.fn();
  show(<Words allowAdd allowSelectAll allowDelete onDeleteOption={remove} />);
  const trigger = page.getByRole("combobox", { includeHidden: true });
  await userEvent.click(trigger);
  await userEvent.click(page.getByRole("option", { name: "like" }));
  await expect.element(trigger).toHaveTextContent("um, like");
  await userEvent.keyboard("{ArrowUp}{Enter}");
  await expect.element(trigger).toHaveTextContent("um, uh, like");
  await userEvent.keyboard("{Home}{ArrowDown}{Enter}");
  await expect.element(trigger).toHaveTextContent("input text");

  await userEvent.hover(page.getByRole("option", { name: "uh" }));
  await userEvent.click(page.getByRole("button", { name: "Delete" }));
  expect(remove).toHaveBeenCalledExactlyOnceWith("uh");
  await expect.element(trigger).toHaveTextContent("input text");
  await userEvent.keyboard("{Escape}");
  await expect.element(trigger).toHaveFocus();
});

test("a typed option is added without closing the list", async () => {
  const add = vi.fn();
  show(<Words allowAdd onAddOption={add} />);
  await userEvent.click(page.getByRole("combobox"));
  await userEvent.click(page.getByRole("textbox"));
  await userEvent.keyboard("so um{Enter}");
  expect(add).toHaveBeenCalledExactlyOnceWith("so um");
  await expect.element(page.getByRole("listbox")).toBeVisible();
});

test("marks catch the thumb, but a key can leave them again", async () => {
  const reports: number[][] = [];
  show(
    <Slider
      value={[47]}
      marks={[{ value: 50 }]}
      onValueChange={(value) => reports.push(value)}
      aria-label="Strength"
    />,
  );
  await expect.element(page.getByRole("slider", { name: "Strength" })).toBeVisible();
  await userEvent.keyboard("{Tab}{ArrowRight}{ArrowRight}{ArrowRight}{ArrowRight}{ArrowLeft}");
  expect(reports).toEqual([[50], [51], [52], [53], [50]]);
});

test("a drag near a mark ends on it, and the caller's next value moves the thumb", async () => {
  const commit = vi.fn();
  show(
    <div style={{ width: 208 }}>
      <Caller from={[0]} to={[20]}>
        {(value) => (
          <Slider value={value} marks={[{ value: 100 }]} max={200} onValueCommit={commit} />
        )}
      </Caller>
    </div>,
  );
  const thumb = page.getByRole("slider");
  const track = thumb.element().parentElement?.parentElement;
  if (!track) throw new Error("The slider has no track");
  await userEvent.click(track, { position: { x: 106, y: 8 } });
  await expect.element(thumb).toHaveAttribute("aria-valuenow", "100");
  expect(commit).toHaveBeenLastCalledWith([100]);
  await userEvent.click(page.getByRole("button"));
  await expect.element(thumb).toHaveAttribute("aria-valuenow", "20");
});

test.each([
  [30, 30],
  [undefined, 0],
  [Number.NaN, 0],
  [120, 100],
])("the progress %s fills %i percent of the track", async (value, filled) => {
  show(<Progress value={value} indicatorStyle={{ transition: "none" }} className="w-[100px]" />);
  const track = page.getByRole("progressbar").element();
  const { right } = track.firstElementChild?.getBoundingClientRect() ?? new DOMRect();
  expect(Math.round(right - track.getBoundingClientRect().left)).toBe(filled);
});

test("an image placeholder goes once its image has loaded", async () => {
  const error = vi.spyOn(console, "error").mockImplementation(() => {});
  const picture =
    "data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg' width='1' height='1'/>";
  show(
    <>
      <Skeleton variant="image" width={40} height={30}>
        <img src={picture} alt="Loaded" />
      </Skeleton>
      <Skeleton variant="image" height={30}>
        <img src={picture} alt="Without a width" />
      </Skeleton>
    </>,
  );
  await expect.element(page.getByAltText("Loaded")).toBeVisible();
  expect(page.getByAltText("Without a width").elements()).toEqual([]);
  expect(error.mock.calls).toEqual([["Image skeleton must have height and width props"]]);
  error.mockRestore();
});
