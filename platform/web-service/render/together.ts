/**
 * Does all of it at the same time. Where one part fails, the others are stopped, and only when they have
 * ended does this fail too.
 */
export async function together(
  signal: AbortSignal,
  works: ((signal: AbortSignal) => Promise<void>)[],
): Promise<void> {
  const failing = new AbortController();
  const either = AbortSignal.any([signal, failing.signal]);
  await Promise.allSettled(
    works.map((work) => work(either).catch((error) => failing.abort(error))),
  );
  signal.throwIfAborted();
  failing.signal.throwIfAborted();
}
