import { useCallback, useEffect, useEffectEvent, useState } from "react";

interface PollingOptions<Answer> {
  fetchFn: () => Promise<Answer>;
  /** Whether the answer is the last one wanted. */
  validateFn: (answer: Answer) => boolean;
  /** Milliseconds from an answer to the next request. */
  interval: number;
  /** False waits for `startPolling`. */
  startImmediately?: boolean;
}

interface RunState<Answer> {
  /** The run under way. What an earlier one still brings is dropped. */
  run?: object;
  /** The latest answer of the latest run. */
  data?: Answer;
  /** Why the latest request failed. The run goes on, and the next answer clears it. */
  error?: unknown;
}

export interface Polling<Answer> extends Omit<RunState<Answer>, "run"> {
  isLoading: boolean;
  /** Starts afresh, without the last run's answer. */
  startPolling: () => void;
  stopPolling: () => void;
}

/** Asks again and again until an answer is accepted, the run is stopped or the component goes. */
export function usePolling<Answer>({
  fetchFn,
  validateFn,
  interval,
  startImmediately = true,
}: PollingOptions<Answer>): Polling<Answer> {
  const [{ run, data, error }, setState] = useState<RunState<Answer>>({
    run: startImmediately ? {} : undefined,
  });
  const ask = useEffectEvent(async () => {
    const answer = await fetchFn();
    return { answer, isLast: validateFn(answer) };
  });
  const askLater = useEffectEvent((next: () => void) => setTimeout(next, interval));

  // A run begins after the render, so that its first request knows what was chosen together with it.
  useEffect(() => {
    if (!run) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    const report = (change: RunState<Answer>) =>
      setState((last) => (last.run === run ? { ...last, ...change } : last));
    const poll = async () => {
      try {
        const { answer, isLast } = await ask();
        report({ data: answer, error: undefined, run: isLast ? undefined : run });
        isOver ||= isLast;
      } catch (failure) {
        report({ error: failure });
      }
      if (!isOver) timer = askLater(poll);
    };
    void poll();
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [run]);

  return {
    data,
    error,
    isLoading: run !== undefined,
    startPolling: useCallback(() => setState({ run: {} }), []),
    stopPolling: useCallback(() => setState((last) => ({ ...last, run: undefined })), []),
  };
}
