import type { DecryptData } from "#player/pipeline";
import { resolveAddress } from "./addresses.ts";

/** A key that a playlist names. */
export class LevelKey implements DecryptData {
  /** Empty when the fragments that follow are clear. */
  method: string | null = null;
  /** Absent until it is loaded. */
  key: Uint8Array<ArrayBuffer> | null = null;
  iv?: Uint8Array<ArrayBuffer>;
  private absolute?: string;

  constructor(
    readonly baseuri: string,
    readonly reluri: string | undefined,
  ) {}

  get uri(): string | undefined {
    if (this.reluri) this.absolute ??= resolveAddress(this.baseuri, this.reluri);
    return this.absolute;
  }
}
