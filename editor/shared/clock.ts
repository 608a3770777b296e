/** "01:05" of seconds; what is no longer than a second counts as one. */
export function formatClock(seconds: number): string {
  const whole = seconds > 0 && seconds <= 1 ? 1 : Math.round(seconds);
  return [Math.floor(whole / 60), whole % 60]
    .map((part) => String(part).padStart(2, "0"))
    .join(":");
}
