import { cbc } from "@noble/ciphers/aes.js";

export const AES_BLOCK_SIZE = 16;
const KEY_SIZE = 16;

/** AES-128 in CBC mode (NIST SP 800-38A), in software. Padding is left to the caller. */
export class AesDecryptor {
  private readonly key: Uint8Array;

  /** Of a longer key, the first 16 bytes count. */
  constructor(key: Uint8Array) {
    this.key = key.subarray(0, KEY_SIZE);
  }

  /** The clear bytes of all whole blocks. Those behind them are dropped. */
  decrypt(cipher: Uint8Array, iv: Uint8Array): Uint8Array {
    const whole = cipher.subarray(0, cipher.length - (cipher.length % AES_BLOCK_SIZE));
    if (whole.length === 0) return whole;
    return cbc(this.key, iv, { disablePadding: true }).decrypt(whole);
  }
}

/** Without PKCS#7 padding: each of its 1 to 16 bytes is their number. Other last bytes are data. */
export function withoutPadding(plain: Uint8Array): Uint8Array {
  const padding = plain.at(-1) ?? 0;
  return padding <= AES_BLOCK_SIZE ? plain.subarray(0, plain.length - padding) : plain;
}
