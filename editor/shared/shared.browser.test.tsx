import { Provider } from "jotai";
import { useState } from "react";
import { expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { globalAudioAtom } from "#app";
import { store } from "#app/store";
import { show } from "#ui/testing";
import { AudioItem } from "./audio-item.tsx";
import { SliderWithInput } from "./slider-with-input.tsx";
import { WordInput } from "./word-input.tsx";

test("a word is kept by Enter or a press beside it, and given up by Escape", async () => {
  const onConfirm = vi.fn();
  const onCancel = vi.fn();
  const onPageKey = vi.fn();
  document.addEventListener("keydown", onPageKey);
  onTestFinished(() => document.removeEventListener("keydown", onPageKey));
  show(
    <>
      <WordInput defaultValue="film" maxLength={6} onConfirm={onConfirm} onCancel={onCancel} />
      <p>Beside</p>
    </>,
  );
  await userEvent.keyboard("{End}s of{Enter}");
  expect(onConfirm.mock.calls).toEqual([["films "]]);
  await page.getByText("Beside").click();
  expect(onConfirm).toHaveBeenCalledTimes(2);
  await page.getByRole("textbox").clear();
  await userEvent.keyboard("{Escape}");
  await page.getByText("Beside").click();
  expect(onCancel).toHaveBeenCalledTimes(2);
  // Else letters would be shortcuts of the editor.
  expect(onPageKey).not.toHaveBeenCalled();
});

function Weight({ onChange }: { onChange: (value: number) => void }) {
  const [value, setValue] = useState(5);
  const change = (next: number) => {
    onChange(next);
    setValue(next);
  };
  return <SliderWithInput value={value} onChange={change} min={1} max={20} unit="px" />;
}

test("a written number is brought within its limits", async () => {
  const onChange = vi.fn();
  show(<Weight onChange={onChange} />);
  const field = page.getByRole("spinbutton");
  await field.fill("300");
  await expect.element(field).toHaveValue(20);
  await field.fill("");
  await field.fill("7");
  expect(onChange.mock.calls).toEqual([[20], [1], [7]]);
});

test("a sound stops when another is tried out, and when it goes out of view", async () => {
  const playing = () => {
    const { src, isPlaying } = store.get(globalAudioAtom);
    return isPlaying ? src : "";
  };
  const sounds = ["first", "second"].map((title) => (
    <AudioItem key={title} title={title} url={title} defaultDuration={59.6} onAdd={() => {}} />
  ));
  show(
    <Provider store={store}>
      <div className="h-40 overflow-auto" data-testid="list">
        {sounds}
        <div className="h-250" />
      </div>
    </Provider>,
  );
  await expect.element(page.getByText("01:00").first()).toBeVisible();
  await page.getByText("first").click();
  await page.getByText("second").click();
  expect(playing()).toBe("second");
  page.getByTestId("list").element().scrollTo(0, 900);
  await expect.poll(playing).toBe("");
});
