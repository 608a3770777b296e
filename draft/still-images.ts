/** Which media are still pictures, told by their address where the draft doesn't say. */

import { BMAssetMediaType } from "./draft.generated.js";

const SINGLE_IMAGE_EXTENSIONS = ["jpg", "png", "jpeg", "bmp", "heic", "heif", "webp"];

/** The end of a path with a frame number to fill in, such as "frame_%04d". */
const FRAME_NUMBER_PATTERN = /%\d*d$/;

/** The text after the last "." unless that dot comes first. */
export function getAddressExt(address: string): string {
  const dot = address.lastIndexOf(".");
  return dot > 0 ? address.slice(dot + 1) : "";
}

export function isSingleImageExt(extension: string): boolean {
  return SINGLE_IMAGE_EXTENSIONS.includes(extension.toLowerCase());
}

/** Whether an address stands for many pictures, numbered by a pattern such as %d or %04d. */
export function isSequenceFrame(address: string): boolean {
  const dot = address.lastIndexOf(".");
  if (dot < 0) return false;
  return (
    FRAME_NUMBER_PATTERN.test(address.slice(0, dot)) && isSingleImageExt(address.slice(dot + 1))
  );
}

/** Whether an address names a still picture, by its extension; a web address may end in a query. */
export function isSingleImage(address: string | undefined, countSequenceFrames: boolean): boolean {
  if (typeof address !== "string" || !address) return false;
  const path = webAddress(address)?.pathname ?? address;
  return isSingleImageExt(getAddressExt(path)) || (countSequenceFrames && isSequenceFrame(path));
}

/** Whether an asset is a still picture. */
export function isStillPicture(
  address: string,
  mediaType = BMAssetMediaType.ASSET_MEDIA_TYPE_UNKNOWN,
): boolean {
  return mediaType === BMAssetMediaType.ASSET_MEDIA_TYPE_UNKNOWN
    ? isSingleImage(address, true)
    : mediaType === BMAssetMediaType.ASSET_MEDIA_TYPE_STATIC_IMAGE;
}

/** The parts of an http or https address; nothing for other texts. */
export function webAddress(text: string): URL | undefined {
  if (!URL.canParse(text)) return undefined;
  const address = new URL(text);
  return address.protocol === "http:" || address.protocol === "https:" ? address : undefined;
}
