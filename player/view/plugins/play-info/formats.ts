/**
 * Turns raw numbers into short texts with units for the info panel.
 */
export const formatTime = (ms: number) => (ms > 1000 ? `${(ms / 1000).toFixed(2)} s` : `${ms} ms`);

/**
 * Changes unit only above 1e7: 2500000 gives "2500.00 KB/s".
 */
export const formatSpeed = (bytes: number) =>
  bytes > 1e7 ? `${(bytes / 1e6).toFixed(2)} MB/s` : `${(bytes / 1000).toFixed(2)} KB/s`;

/**
 * Exactly 1e6 is still "1000.00 KB".
 */
export function formatSize(bytes: number): string {
  if (bytes > 1e9) return `${(bytes / 1e9).toFixed(2)} GB`;
  return bytes > 1e6 ? `${(bytes / 1e6).toFixed(2)} MB` : `${(bytes / 1000).toFixed(2)} KB`;
}
