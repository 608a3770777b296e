import type { Logger } from "#logging";
import { addEmulationPrevention, removeEmulationPrevention } from "#player/base";
import { H264NalType } from "../codecs/shared/unit-types.ts";
import type { AudioSample, VideoSample } from "../records/samples.ts";
import type { RemuxConfig } from "../records/settings.ts";
import { AES_BLOCK_SIZE } from "./aes.ts";
import { Decrypter } from "./decrypter.ts";

const AAC_CLEAR_START = 16;
const SLICE_CLEAR_START = 32;
/** One block in ten is encrypted. */
const SLICE_BLOCK_DISTANCE = 160;

/**
 * Decrypts the samples of transport streams that are protected with the "SAMPLE-AES" method of HTTP
 * live streaming, in place.
 */
export class SampleAesDecrypter {
  private readonly decrypter: Decrypter;

  constructor(
    logger: Logger,
    config: RemuxConfig,
    private readonly decryptdata: { key: Uint8Array; iv: Uint8Array },
  ) {
    this.decrypter = new Decrypter(logger, config, { removePKCS7Padding: false });
  }

  /** Units are whole frames, without their ADTS headers. */
  decryptAacSamples(samples: AudioSample[]): void {
    for (const { unit } of samples) {
      if (unit.length < AAC_CLEAR_START + AES_BLOCK_SIZE) continue;
      unit.set(this.decrypt(unit.subarray(AAC_CLEAR_START)), AAC_CLEAR_START);
    }
  }

  decryptAvcSamples(samples: VideoSample[]): void {
    for (const sample of samples) {
      for (const unit of sample.units) {
        const { type, data } = unit;
        if (type !== H264NalType.H264_NAL_SLICE && type !== H264NalType.H264_NAL_IDR_SLICE)
          continue;
        unit.data = this.decryptSlice(data);
        sample.size += unit.data.length - data.length;
      }
    }
  }

  /** The encryption lies beneath the emulation prevention, which decoders need again. */
  private decryptSlice(data: Uint8Array): Uint8Array {
    const slice = removeEmulationPrevention(data);
    const offsets: number[] = [];
    // A last block that ends the slice is clear.
    const end = slice.length - AES_BLOCK_SIZE;
    for (let at = SLICE_CLEAR_START; at < end; at += SLICE_BLOCK_DISTANCE) offsets.push(at);
    const cipher = new Uint8Array(offsets.length * AES_BLOCK_SIZE);
    offsets.forEach((at, i) => {
      cipher.set(slice.subarray(at, at + AES_BLOCK_SIZE), i * AES_BLOCK_SIZE);
    });
    const plain = this.decrypt(cipher);
    offsets.forEach((at, i) => {
      slice.set(plain.subarray(i * AES_BLOCK_SIZE, (i + 1) * AES_BLOCK_SIZE), at);
    });
    return addEmulationPrevention(slice);
  }

  private decrypt(cipher: Uint8Array): Uint8Array {
    const { key, iv } = this.decryptdata;
    return this.decrypter.softwareDecrypt(cipher, key, iv, true);
  }
}
