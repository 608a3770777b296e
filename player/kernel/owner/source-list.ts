import type { Logger } from "#logging";
import type { CodecType } from "#player/base";
import type { KernelConfig } from "../context/config.ts";
import type { KernelSource, MediaDesc } from "../source/media-desc.ts";
import { preParse } from "../source/media-src.ts";

/** The caller's source, and the ways to play it one after the other. */
export class SourceList {
  originSrc: KernelSource | undefined;
  /** ms since 1970. */
  updateTime = 0;
  private descriptions: MediaDesc[] = [];
  private index = 0;
  /** Addresses for local data: they are ours to release, those of the caller are not. */
  private readonly addresses = new Map<Blob, string>();

  constructor(private readonly logger: Logger) {}

  get current(): MediaDesc | undefined {
    return this.descriptions[this.index];
  }

  get hasNext(): boolean {
    return this.index + 1 < this.descriptions.length;
  }

  set(src: KernelSource, config: KernelConfig): void {
    this.release();
    this.originSrc = src;
    this.updateTime = Date.now();
    this.index = 0;
    this.describe(config, undefined, config.nativeFirst);
  }

  /** Looks at the source again. The place in the list stays. */
  describe(config: KernelConfig, codecType?: CodecType, nativeFirst?: boolean): void {
    if (this.originSrc === undefined) return;
    this.descriptions = preParse(this.originSrc, {
      logger: this.logger,
      baseUrl: config.baseURL,
      codecType,
      nativeFirst,
      addressOf: (data) => this.addressOf(data),
    });
  }

  next(): boolean {
    if (!this.hasNext) return false;
    this.index++;
    return true;
  }

  release(): void {
    for (const address of this.addresses.values()) URL.revokeObjectURL(address);
    this.addresses.clear();
  }

  private addressOf(data: Blob): string {
    const address = this.addresses.get(data) ?? URL.createObjectURL(data);
    this.addresses.set(data, address);
    return address;
  }
}
