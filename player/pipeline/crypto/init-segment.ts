import { readAscii } from "#player/base";
import { AES_BLOCK_SIZE, AesDecryptor, withoutPadding } from "./aes.ts";

/** The boxes that an initialisation segment may begin with. */
const firstBoxes = ["ftyp", "styp", "moov"];

/**
 * The clear bytes of an MP4 initialisation segment that a playlist says to be encrypted with AES-128
 * (RFC 8216, 4.3.2.5). Some packagers say so and write it in the clear.
 */
export function decryptInitSegment(bytes: Uint8Array, key: Uint8Array, iv: Uint8Array): Uint8Array {
  const isClear = bytes.length < 8 || firstBoxes.includes(readAscii(bytes, 4, 4));
  // The media that follow have the same key, and say what is wrong with it.
  if (isClear || key.length < AES_BLOCK_SIZE) return bytes;
  return withoutPadding(new AesDecryptor(key).decrypt(bytes, iv));
}
