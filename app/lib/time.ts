const twoDigits = (value: number) => String(value).padStart(2, "0");

function day(date: Date): string {
  return [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join("-");
}

/** "09:41", and "09:41:05" with seconds. */
function timeOfDay(date: Date, separator: string, withSeconds: boolean): string {
  const parts = [date.getHours(), date.getMinutes(), date.getSeconds()];
  return parts
    .slice(0, withSeconds ? 3 : 2)
    .map(twoDigits)
    .join(separator);
}

/** Now, as it ends the titles of tasks. Titles become file names, which can't hold a colon. */
export function formatLocalDate(): string {
  const now = new Date();
  return `${day(now)} ${timeOfDay(now, ".", true)}`;
}

/** @param time milliseconds since 1970 */
export function convertToSystemTimezone(time: number): { timeString: string } {
  const date = new Date(time);
  return { timeString: `${day(date)} ${timeOfDay(date, ":", true)}` };
}

/** The date on an asset card. @param time milliseconds since 1970 */
export function formatTimestamp(time: number): string {
  const date = new Date(time);
  return `${day(date)} ${timeOfDay(date, ":", false)}`;
}

/** Anything that is no time counts as 0, as before a video's metadata has come. */
function clockParts(seconds: number): [hours: number, minutes: number, seconds: number] {
  const whole = Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0;
  return [Math.floor(whole / 3600), Math.floor(whole / 60) % 60, whole % 60];
}

/** "00:01:05"; with `alwaysHours` false "01:05", and hours only from one hour on. */
export function secondToTime(seconds: number, alwaysHours = true): string {
  const parts = clockParts(seconds);
  const showsHours = alwaysHours || parts[0] > 0;
  const shown = showsHours ? parts : parts.slice(1);
  return shown.map(twoDigits).join(":");
}

/** "01:05": the length on a material card. */
export function humanizeSecondWithPadding(seconds: number): string {
  return secondToTime(seconds, false);
}

/** "1:05": the length on a small tile. */
export function formatDuration(seconds: number): string {
  return secondToTime(seconds, false).replace(/^0/, "");
}
