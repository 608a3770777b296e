import { BMVideoProjectModel } from "#draft";
import type { EngineModule } from "#editor-kernel/contract";
import { errorToString, logger } from "../util/log.ts";

/** Owns one buffer in the engine's memory, through which encoded drafts are handed over. */
export class EngineHeapControl {
  static readonly kMemoryIncrementStep = 1024;

  /** The one engine module, set when it is bound. */
  static module: EngineModule | undefined;

  private address = 0;
  private capacity = 0;

  /** Makes room for this many bytes; the old contents aren't kept. Throws when the engine has no room. */
  ensureHeapCapacity(byteCount: number): void {
    if (byteCount <= this.capacity) return;
    this.freeBuffer();
    const step = EngineHeapControl.kMemoryIncrementStep;
    const capacity = Math.ceil(byteCount / step) * step;
    // Address 0 is the engine's own memory: writing there would break it.
    const address = this.module._malloc(capacity);
    if (address === 0) throw new Error(`The engine has no room for ${capacity} bytes`);
    this.address = address;
    this.capacity = capacity;
  }

  /**
   * Hands the bytes of a draft to an engine object and gives its answer. False for no draft and when
   * the engine fails; a draft that can't be encoded throws.
   */
  protected giveDraft(
    taker: { _SetVideoProjectModelData(address: number, byteCount: number): boolean } | undefined,
    draft: BMVideoProjectModel | undefined,
    tag: string,
  ): boolean {
    if (!draft) return false;
    const bytes = BMVideoProjectModel.encode(draft).finish(true);
    try {
      if (!taker) throw new Error("The engine object is gone");
      this.ensureHeapCapacity(bytes.length);
      // Growing replaces the array, so it is read only now.
      this.module.HEAPU8.set(bytes, this.address);
      return taker._SetVideoProjectModelData(this.address, bytes.length);
    } catch (error) {
      logger.e(tag, errorToString(error));
      return false;
    }
  }

  protected get module(): EngineModule {
    return startedEngine();
  }

  destroy(): void {
    this.freeBuffer();
  }

  private freeBuffer(): void {
    if (this.address !== 0) this.module._free(this.address);
    this.address = 0;
    this.capacity = 0;
  }
}

/** The engine module. Throws before it is bound. */
export function startedEngine(): EngineModule {
  const { module } = EngineHeapControl;
  if (!module) throw new Error("The render engine hasn't been started");
  return module;
}
