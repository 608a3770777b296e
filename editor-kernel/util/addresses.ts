const SINGLE_IMAGE_EXTENSIONS = ["jpg", "png", "jpeg", "bmp", "heic", "heif", "webp"];

/** The end of a path with a frame number to fill in, such as "frame_%04d". */
const FRAME_NUMBER_PATTERN = /%\d*d$/;

export function isEmptyString(text: string | undefined | null): boolean {
  return !text;
}

export function isHttpUrl(text: string): boolean {
  return webAddress(text) !== undefined;
}

/** Whether an address names an HLS playlist. */
export function isHls(text: string): boolean {
  return (parse(text)?.pathname ?? "").toLowerCase().endsWith(".m3u8");
}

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

function webAddress(text: string): URL | undefined {
  const address = parse(text);
  return address?.protocol === "http:" || address?.protocol === "https:" ? address : undefined;
}

function parse(text: string): URL | undefined {
  return URL.canParse(text) ? new URL(text) : undefined;
}
