/** Written by hand for speed: a long project has megabytes of it, and is saved while the user works. */

const digits = new TextEncoder().encode(
  "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/",
);
const PADDING = 61;

export function toBase64(bytes: Uint8Array): string {
  const text = new Uint8Array(4 * Math.ceil(bytes.length / 3));
  let end = 0;
  for (let index = 0; index < bytes.length; index += 3) {
    const three = (bytes[index] << 16) | (bytes[index + 1] << 8) | bytes[index + 2];
    text[end++] = digits[three >> 18];
    text[end++] = digits[(three >> 12) & 63];
    text[end++] = digits[(three >> 6) & 63];
    text[end++] = digits[three & 63];
  }
  const missing = (3 - (bytes.length % 3)) % 3;
  text.fill(PADDING, text.length - missing);
  return new TextDecoder().decode(text);
}

/** Throws on a text that is no Base64. */
export function fromBase64(text: string): Uint8Array {
  const characters = atob(text);
  const bytes = new Uint8Array(characters.length);
  for (let index = 0; index < bytes.length; index++) bytes[index] = characters.charCodeAt(index);
  return bytes;
}
