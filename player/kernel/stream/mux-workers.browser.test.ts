import { expect, onTestFinished, test, vi } from "vitest";
import { createTestPlayer } from "#player/testing/kernel-player";
import { mediaAddress } from "#testing/browser";

test("the worker of a film that was closed serves the next one, and ends when none comes", async () => {
  const post = vi.spyOn(Worker.prototype, "postMessage");
  const end = vi.spyOn(Worker.prototype, "terminate");
  onTestFinished(() => {
    vi.useRealTimers();
  });
  for (const name of ["film.mp4", "film.ts", "film.flv"]) {
    const { kernel, video, heard } = createTestPlayer();
    kernel.load(mediaAddress(name));
    await expect.poll(() => video.duration).toBeCloseTo(10, 0);
    expect(heard("error")).toEqual([]);
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    kernel.destroy();
    const [worker] = post.mock.contexts;
    await new Promise((resolve) => {
      if (!(worker instanceof Worker)) throw new Error("no worker");
      worker.addEventListener("message", ({ data }) => data.cmd === "destroy" && resolve(true));
    });
    if (name !== "film.flv") vi.useRealTimers();
  }
  const workers = new Set(post.mock.contexts);
  expect([workers.size, end.mock.calls.length]).toEqual([1, 0]);
  vi.advanceTimersByTime(60_000);
  expect(new Set(end.mock.contexts)).toEqual(workers);
});
