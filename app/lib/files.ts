/** "512 B", "1.5 MB". */
export function formatFileSize(bytes: number): string {
  const units = ["B", "KB", "MB", "GB", "TB"];
  let size = bytes;
  let unit = 0;
  // By what is shown: 1023.99 KB would read as "1024 KB".
  while (Number(size.toFixed(1)) >= 1024 && unit < units.length - 1) {
    size /= 1024;
    unit += 1;
  }
  return `${Number(size.toFixed(1))} ${units[unit]}`;
}

/** "a b.mp4" for "https://host/clips/a%20b.mp4?token=1". */
export function extractFileNameFromUrl(url: string): string {
  const name = url.replace(/[?#].*$/s, "").replace(/^.*\//s, "");
  try {
    return decodeURIComponent(name);
  } catch {
    return name; // A "%" that encodes nothing.
  }
}

/** In bytes. Disks take 255, of which a browser needs some while a download runs. */
const LONGEST_FILE_NAME = 200;

/** As much of a file's name as a disk takes, with its extension. */
export function fitFileName(name: string): string {
  const [extension = ""] = /\.\w{1,5}$/.exec(name) ?? [];
  const bytes = new TextEncoder();
  let room = LONGEST_FILE_NAME - extension.length;
  let stem = "";
  for (const character of name.slice(0, name.length - extension.length)) {
    room -= bytes.encode(character).length;
    if (room < 0) break;
    stem += character;
  }
  return stem + extension;
}

/** Nothing when the address can't be decoded. */
export function dataURLtoBlob(url: string): Blob | undefined {
  const [, type, base64, data] = /^data:([^,]*?)(;base64)?,(.*)$/is.exec(url) ?? [];
  if (data === undefined) return undefined;
  try {
    if (!base64) return new Blob([decodeURIComponent(data)], { type });
    const bytes = Uint8Array.from(atob(data), (character) => character.charCodeAt(0));
    return new Blob([bytes], { type });
  } catch {
    return undefined;
  }
}

export async function dataURLtoFile(url: string, name: string): Promise<File> {
  const blob = dataURLtoBlob(url);
  if (!blob) throw new Error(`The data of "${name}" can't be read`);
  return new File([blob], name, { type: blob.type });
}

/** The media type of a file. Browsers don't know it everywhere for "IMG_0042.MOV", as phones name their films. */
export function mediaTypeOf({ name, type }: File): string {
  return type === "" && /\.mov$/i.test(name) ? "video/quicktime" : type.toLowerCase();
}

/** @param accept as a file input takes it: "image/png, video/*, .mov" */
export function isValidFileType(file: File, accept: string): boolean {
  const type = mediaTypeOf(file);
  const name = file.name.toLowerCase();
  return accept
    .toLowerCase()
    .split(",")
    .map((one) => one.trim())
    .filter((one) => one !== "")
    .some((one) => {
      if (one.startsWith(".")) return name.endsWith(one);
      if (one.endsWith("/*")) return type.startsWith(one.slice(0, -1));
      return one === type;
    });
}
