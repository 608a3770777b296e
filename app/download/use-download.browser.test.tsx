/*
 * Draws a component that hands the hook's result to a spy at each render, so that the test can
 * call its functions from outside and look back at the sets drawn. Two downloads overlap, one good
 * and one answered with 404; a third gets no answer.
 */
import { expect, test, vi } from "vitest";
import { mediaAddress } from "#testing/browser";
import { show } from "#ui/testing";
import { NoAnswer } from "../service/refusal.ts";
import { type DownloadNotices, type Downloads, useDownload } from "./use-download.ts";

function Results({ tell, ...notices }: DownloadNotices & { tell: (downloads: Downloads) => void }) {
  tell(useDownload(notices));
  return null;
}

test("a download is started once, shown while it runs, and tells how it ended", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  vi.spyOn(console, "error").mockImplementation(() => {});
  const save = vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(() => {});
  const notices = { onStart: vi.fn(), onEnd: vi.fn() };
  const tell = vi.fn<(downloads: Downloads) => void>();
  show(<Results tell={tell} {...notices} />);
  /** The sets that were drawn, one after another. */
  const shown = () => tell.mock.calls.map(([{ downloadingUrls }]) => [...downloadingUrls]);
  // Taken from one render and used to the end: they read a ref, so they don't go stale.
  const [{ downloadFile, isDownloading }] =
    tell.mock.lastCall ?? expect.unreachable("Nothing was drawn");

  const good = mediaAddress("picture.png");
  const missing = mediaAddress("picture.png", { status: 404 });
  const first = downloadFile(good, "Cup.png");
  // The expectation is attached at once, so the rejection is handled even if it comes during the
  // awaits below.
  const second = expect(downloadFile(missing, "Gone.png")).rejects.toThrow("404");
  // The repeat returns without waiting for the first download, which is therefore still running on
  // the next line.
  await downloadFile(good, "Cup.png");
  expect([isDownloading(good), isDownloading()]).toEqual([true, true]);

  await first;
  await second;
  expect(isDownloading()).toBe(false);
  // The ref is emptied before the promises settle, but the state shows only after another render.
  await expect.poll(() => shown().at(-1)).toEqual([]);
  expect(shown()).toContainEqual([good, missing]);
  expect(save).toHaveBeenCalledOnce();
  expect(notices.onStart.mock.calls).toEqual([[good], [missing]]);
  expect(notices.onEnd.mock.calls).toEqual(
    expect.arrayContaining([
      [good, true],
      [missing, false],
    ]),
  );

  await expect(downloadFile("http://localhost:1/cup.png", "Away.png")).rejects.toThrow(NoAnswer);
});
