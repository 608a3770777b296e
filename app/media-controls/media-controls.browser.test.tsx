import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { show } from "#ui/testing";
import { registerShortcutHandler } from "../shortcuts/registry.ts";
import { SimpleControl } from "./simple-control.tsx";
import { SimpleTimeline } from "./simple-timeline.tsx";
import { VolumeSlider } from "./volume-slider.tsx";

/** A click on it hits its middle. */
const track = () =>
  page.getByRole("slider").element().parentElement?.parentElement ??
  expect.unreachable("The slider has no track");
const muteButton = page.getByRole("button", { name: /mute/i });

test.each([
  { value: 0, shown: "0", reports: [0, 1, 0] },
  { value: 0, volumeCache: 0.4, shown: "0", reports: [0, 0.4, 0] },
  { value: 0.55, shown: "55", reports: [0.55, 0, 0.55] },
])("a volume of $value, before $volumeCache, comes back after muting", async (case_) => {
  const { reports, shown, ...volume } = case_;
  const onChange = vi.fn();
  show(<VolumeSlider {...volume} onChange={onChange} />);
  await expect.element(page.getByRole("slider")).toHaveAttribute("aria-valuenow", shown);
  await userEvent.click(muteButton);
  await userEvent.click(muteButton);
  expect(onChange.mock.calls.flat()).toEqual(reports);
});

test("the volume follows keys and its mark, and an empty slider has nothing to mute", async () => {
  const onChange = vi.fn();
  const split = vi.fn();
  const unregister = registerShortcutHandler("split-clip", split);
  show(<VolumeSlider value={0.02} onChange={onChange} showNumber />);
  await userEvent.keyboard("{Tab}{Tab}{ArrowLeft}{ArrowLeft}s");
  await userEvent.click(muteButton);
  expect(onChange.mock.calls.flat()).toEqual([0.02, 0.01, 0]);
  await expect.element(page.getByText("0%")).toBeVisible();
  await userEvent.click(track());
  expect(onChange.mock.lastCall).toEqual([1]);
  expect(split).not.toHaveBeenCalled();
  unregister();
});

test("the timeline shows and chooses a place in the film", async () => {
  const onSeek = vi.fn();
  const remove = show(<SimpleTimeline currentTime={30} duration={120} onSeek={onSeek} />);
  const thumb = page.getByRole("slider");
  await expect.element(thumb).toHaveAttribute("aria-valuenow", "25");
  await userEvent.click(track());
  expect(onSeek.mock.lastCall?.[0]).toBeCloseTo(60, 0);
  remove();

  // A second of a three-hour film can still be reached.
  const long = show(<SimpleTimeline currentTime={3600} duration={10_800} onSeek={onSeek} />);
  await userEvent.keyboard("{Tab}{ArrowRight}");
  expect(onSeek.mock.lastCall?.[0]).toBeCloseTo(3601);
  long();

  show(<SimpleTimeline currentTime={3} duration={Number.NaN} onSeek={onSeek} />);
  await expect.element(thumb).toHaveAttribute("aria-valuenow", "0");
  await userEvent.click(track());
  expect(onSeek).toHaveBeenLastCalledWith(0);
});

test("the control row offers what can be done now, and a length once it is known", async () => {
  const row = { onPlayPause: vi.fn(), currentTime: 65, showVolumeSlider: true };
  const remove = show(<SimpleControl {...row} status="paused" duration={Number.NaN} />);
  await userEvent.click(page.getByRole("button", { name: "Play" }));
  expect(row.onPlayPause).toHaveBeenCalledOnce();
  expect(document.body.textContent).toContain("01:05");
  expect(page.getByRole("slider").elements()).toEqual([]);
  remove();
  show(<SimpleControl {...row} status="playing" duration={130} showVolumeSlider={false} />);
  await expect.element(page.getByRole("button", { name: "Pause" })).toBeVisible();
  await expect.element(page.getByText("02:10")).toBeVisible();
  await expect.element(page.getByRole("slider", { name: "Volume" })).toBeVisible();
});
