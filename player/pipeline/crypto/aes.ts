import { cbc } from "@noble/ciphers/aes.js";
import { concatBytes } from "../io/bytes.ts";

const BLOCK_SIZE = 16;
const KEY_SIZE = 16;
const nothing = new Uint8Array(0);

/**
 * AES-128 in CBC mode (NIST SP 800-38A), in software. Takes one message in pieces of any size.
 * Padding is left to the caller.
 */
export class AesDecryptor {
  private incompleteBlock: Uint8Array = nothing;
  private heldBack: Uint8Array = nothing;

  private readonly key: Uint8Array;

  /** Of a longer key, the first 16 bytes count. */
  constructor(
    key: Uint8Array,
    private iv: Uint8Array,
  ) {
    this.key = key.subarray(0, KEY_SIZE);
  }

  /**
   * The clear bytes, without the last block until more comes or the message ends: it may hold
   * padding. Bytes behind the last whole block of the message are dropped.
   */
  decrypt(piece: Uint8Array, isLast: boolean): Uint8Array {
    const cipher = this.incompleteBlock.length ? concatBytes([this.incompleteBlock, piece]) : piece;
    const end = cipher.length - (cipher.length % BLOCK_SIZE);
    const start = this.heldBack.length;
    const plain = new Uint8Array(start + end);
    plain.set(this.heldBack);
    if (end > 0) {
      const blocks = cbc(this.key, this.iv, { disablePadding: true });
      blocks.decrypt(cipher.subarray(0, end), plain.subarray(start));
      this.iv = cipher.slice(end - BLOCK_SIZE, end);
    }
    if (isLast) return plain;
    this.incompleteBlock = cipher.slice(end);
    this.heldBack = plain.slice(-BLOCK_SIZE);
    return plain.subarray(0, -BLOCK_SIZE);
  }
}
