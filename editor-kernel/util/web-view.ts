/** Chromium names Safari in its user agent too. */
export function isSafari(): boolean {
  const { userAgent } = navigator;
  return userAgent.includes("Safari") && !/Chrome|Chromium/.test(userAgent);
}
