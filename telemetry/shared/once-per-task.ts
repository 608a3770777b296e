/** Keeps an answer until the current task is over, for what is dear to ask and can't change meanwhile. */
export function oncePerTask<Answer>(ask: () => Answer): () => Answer {
  let held: { answer: Answer } | undefined;
  return () => {
    if (!held) {
      held = { answer: ask() };
      queueMicrotask(() => {
        held = undefined;
      });
    }
    return held.answer;
  };
}
