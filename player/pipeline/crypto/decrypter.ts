import type { Logger } from "#logging";
import type { RemuxConfig } from "../records/settings.ts";
import { AesDecryptor, withoutPadding } from "./aes.ts";

const TAG = "decrypter";

/**
 * Decrypts AES-128 in CBC mode: with WebCrypto or, while the settings ask for it, in software. A
 * trailing part of a block is dropped.
 */
export class Decrypter {
  private readonly removePKCS7Padding: boolean;
  private readonly subtle: SubtleCrypto | undefined;
  private imported: { key: Uint8Array; cryptoKey: Promise<CryptoKey> } | undefined;
  private hasLoggedSoftware = false;

  /**
   * WebCrypto always removes the padding. Where that isn't wanted, or WebCrypto isn't there, the
   * shared settings are switched to software.
   */
  constructor(
    private readonly logger: Logger,
    private readonly config: RemuxConfig,
    { removePKCS7Padding = true } = {},
  ) {
    this.removePKCS7Padding = removePKCS7Padding;
    this.subtle = removePKCS7Padding ? globalThis.crypto?.subtle : undefined;
    if (!this.subtle) config.enableSoftwareAES = true;
  }

  /** Software is to be used. */
  get isSync(): boolean {
    return this.config.enableSoftwareAES === true;
  }

  /** Decrypts a whole message. Calls back before it returns if `isSync`, and later otherwise. */
  decrypt(
    cipher: Uint8Array,
    key: Uint8Array,
    iv: Uint8Array,
    callback: (plain: Uint8Array) => void,
  ): void {
    if (this.isSync) callback(this.softwareDecrypt(cipher, key, iv, true));
    else void this.webCryptoDecrypt(cipher, key, iv).then(callback);
  }

  /** Falls back to software, for good, when WebCrypto fails. */
  async webCryptoDecrypt(cipher: Uint8Array, key: Uint8Array, iv: Uint8Array): Promise<Uint8Array> {
    try {
      if (!this.subtle) throw new Error("web crypto not initialized");
      const cryptoKey = await this.importKey(this.subtle, key);
      const algorithm = { name: "AES-CBC", iv: unshared(iv) };
      return new Uint8Array(await this.subtle.decrypt(algorithm, cryptoKey, unshared(cipher)));
    } catch (failure) {
      this.logger.w(TAG, "[decrypter]: WebCrypto Error, disable WebCrypto API:", failure);
      this.config.enableSoftwareAES = true;
      this.hasLoggedSoftware = false;
      return this.softwareDecrypt(cipher, key, iv, true);
    }
  }

  /**
   * Decrypts a message, or a piece of one: the vector of a later piece is the last cipher block
   * before it. Only the last piece has padding.
   */
  softwareDecrypt(
    cipher: Uint8Array,
    key: Uint8Array,
    iv: Uint8Array,
    isLast: boolean,
  ): Uint8Array {
    if (!this.hasLoggedSoftware) this.logger.i(TAG, "use software AES decryption");
    this.hasLoggedSoftware = true;
    const plain = new AesDecryptor(key).decrypt(cipher, iv);
    return isLast && this.removePKCS7Padding ? withoutPadding(plain) : plain;
  }

  private importKey(subtle: SubtleCrypto, key: Uint8Array): Promise<CryptoKey> {
    if (this.imported?.key !== key) {
      const algorithm = { name: "AES-CBC", length: 128 };
      const usages: KeyUsage[] = ["encrypt", "decrypt"];
      this.imported = {
        key,
        cryptoKey: subtle.importKey("raw", unshared(key), algorithm, false, usages),
      };
    }
    return this.imported.cryptoKey;
  }
}

/** WebCrypto takes no views of shared memory, so only those are copied. */
function unshared(bytes: Uint8Array): Uint8Array<ArrayBuffer> {
  const { buffer, byteOffset, length } = bytes;
  return buffer instanceof ArrayBuffer
    ? new Uint8Array(buffer, byteOffset, length)
    : new Uint8Array(bytes);
}
