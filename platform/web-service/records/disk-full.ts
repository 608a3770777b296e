/** Whether something failed since the disk has no room left. Other programs tell it in their words. */
export function isDiskFull(error: unknown): boolean {
  if (!(error instanceof Error)) return false;
  return (
    /no space left on device|disk quota exceeded/i.test(error.message) || isDiskFull(error.cause)
  );
}
