/*
 * Drives the two hooks inside small components that draw nothing and hand what the hook returns at
 * each render to a callback. The tests read those recorded renders and wait by polling them, since
 * state changes reach a render later than the call that causes them. The requests are answered by
 * the tests themselves, so each one decides when a run goes on. Where something must not happen, a
 * few intervals pass before the check.
 */
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { show } from "#ui/testing";
import { type Polling, usePolling } from "./use-polling.ts";
import { type ProcessProgress, useProcessProgress } from "./use-process-progress.ts";

const interval = 20;
/**
 * Five intervals, 100 ms, leave room for a request or a move that should not come to show itself.
 */
const someIntervals = () => new Promise((resolve) => setTimeout(resolve, 5 * interval));

interface PollerProps {
  ask: (task: string) => Promise<string>;
  startImmediately?: boolean;
  /** Gets what the hook answers at each render, and what chooses another task. */
  tell: (polling: Polling<string>, choose: (task: string) => void) => void;
}

function Poller({ ask, startImmediately, tell }: PollerProps) {
  const [task, setTask] = useState("first");
  const polling = usePolling({
    fetchFn: () => ask(task),
    validateFn: (answer) => answer === "done",
    interval,
    startImmediately,
  });
  tell(polling, setTask);
  return null;
}

test("every answer is shown, until one is accepted", async () => {
  const seen: Partial<Polling<string>>[] = [];
  const answers = [async () => "waiting", () => Promise.reject("No network"), async () => "done"];
  let asked = 0;
  // Holding each answer until the previous state was drawn keeps the list of renders exact: the
  // first request waits for one entry, the second for two.
  const ask = vi.fn(async () => {
    // Changes that follow each other quickly may be drawn as one.
    await expect.poll(() => seen).toHaveLength(asked + 1);
    return answers[asked++]?.() ?? "more";
  });
  show(
    <Poller
      ask={ask}
      tell={({ data, error, isLoading }) => seen.push({ data, error, isLoading })}
    />,
  );
  await expect.poll(() => seen.at(-1)?.isLoading).toBe(false);
  await someIntervals();
  // `toEqual` ignores keys that are undefined, so the last entry also proves that the accepted
  // answer cleared the error.
  expect(seen).toEqual([
    { isLoading: true },
    { data: "waiting", isLoading: true },
    { data: "waiting", error: "No network", isLoading: true },
    { data: "done", isLoading: false },
  ]);
  expect(ask).toHaveBeenCalledTimes(3);
});

test("a run that was stopped, replaced or left asks and tells nothing more", async () => {
  // One resolver for each request, in order, so that an answer can come after its run has ended.
  const answers: ((answer: string) => void)[] = [];
  const ask = vi.fn((_: string) => new Promise<string>((resolve) => answers.push(resolve)));
  const tell = vi.fn<PollerProps["tell"]>();
  const remove = show(<Poller ask={ask} startImmediately={false} tell={tell} />);
  // Both functions keep working after later renders, but the data and flags taken here stay those
  // of the first one; `latest` reads the current ones.
  const [polling, choose] = tell.mock.lastCall ?? expect.unreachable("Nothing was drawn");
  const latest = () => tell.mock.lastCall?.[0];
  await someIntervals();
  expect(ask).not.toHaveBeenCalled();

  polling.startPolling();
  await expect.poll(() => answers).toHaveLength(1);
  polling.stopPolling();
  await expect.poll(() => latest()?.isLoading).toBe(false);
  // The request knows the task that was chosen together with its start.
  choose("second");
  polling.startPolling();
  await expect.poll(() => ask.mock.calls).toEqual([["first"], ["second"]]);

  // This answer would be accepted, yet it belongs to the stopped run, whose identity no longer
  // matches the state, so it is dropped.
  answers[0]?.("done");
  answers[1]?.("waiting");
  await expect.poll(() => latest()?.data).toBe("waiting");
  expect(latest()?.isLoading).toBe(true);
  expect(tell.mock.calls.some(([{ data }]) => data === "done")).toBe(false);
  await expect.poll(() => answers).toHaveLength(3);
  remove();
  answers[2]?.("waiting");
  await someIntervals();
  expect(ask).toHaveBeenCalledTimes(3);
});

function Job({ tell }: { tell: (progress: ProcessProgress) => void }) {
  // A list of its own for every render must not disturb.
  tell(useProcessProgress({ pollingInterval: interval, steps: [{ name: "all", percent: 100 }] }));
  return null;
}

test("progress moves on between two answers, and stops with the job", async () => {
  const tell = vi.fn<(progress: ProcessProgress) => void>();
  show(<Job tell={tell} />);
  const [job] = tell.mock.lastCall ?? expect.unreachable("Nothing was drawn");
  const whole = () => tell.mock.lastCall?.[0].progress.progress.progress ?? 0;
  // Before the start a new estimate is ignored, and the job stays idle.
  job.setResidue(1);
  expect(job.isProcessing()).toBe(false);

  job.startProgress(1000);
  // 900 of 1000 ms left makes 10 percent, so anything above 10 below comes from the timer.
  job.setResidue(900);
  expect(job.isProcessing()).toBe(true);
  await expect.poll(whole).toBeGreaterThan(10);
  job.stopProgress(false);
  await someIntervals();
  // Read only after a pause, when the render of the last move has surely landed.
  const end = whole();
  await someIntervals();
  expect(whole()).toBe(end);
});
