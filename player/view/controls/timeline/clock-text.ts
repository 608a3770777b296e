/** "4:05", or "1:04:05" with hours; "0:00" for what is no number. */
export function clockText(seconds: number, withHours = false): string {
  const whole = Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0;
  const minutes = Math.floor(whole / 60);
  const rest = twoDigits(whole % 60);
  if (!withHours) return `${minutes}:${rest}`;
  // With hours, 7325 seconds are 122 whole minutes and 5 seconds; the 122 split into 2 hours and 2
  // minutes: "2:02:05".
  return `${Math.floor(minutes / 60)}:${twoDigits(minutes % 60)}:${rest}`;
}

const twoDigits = (value: number) => `${value}`.padStart(2, "0");
