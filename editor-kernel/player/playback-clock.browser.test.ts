import { expect, it, onTestFinished } from "vitest";
import { PlaybackClock } from "./playback-clock.ts";

const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

it("runs and stands still as it was told last, however soon one follows the other", async () => {
  const audio = new AudioContext();
  onTestFinished(() => audio.close());
  const clock = new PlaybackClock(audio);
  for (let pause = 0; pause < 20; pause++) {
    void clock.resume();
    await wait(pause);
    await clock.suspend();
    const stopped = clock.playingTime;
    await wait(30);
    expect([clock.isSuspended, clock.playingTime]).toEqual([true, stopped]);

    void clock.suspend();
    await clock.resume();
    await expect.poll(() => clock.playingTime).toBeGreaterThan(stopped);
    await clock.suspend();
  }
});
