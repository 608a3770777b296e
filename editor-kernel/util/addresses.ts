import { webAddress } from "#draft";

export { getAddressExt, isSequenceFrame, isSingleImage, isSingleImageExt } from "#draft";

export function isEmptyString(text: string | undefined | null): boolean {
  return !text;
}

export function isHttpUrl(text: string): boolean {
  return webAddress(text) !== undefined;
}

/** Whether an address names an HLS playlist. */
export function isHls(text: string): boolean {
  const path = URL.canParse(text) ? new URL(text).pathname : "";
  return path.toLowerCase().endsWith(".m3u8");
}
