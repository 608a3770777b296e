import type { MediaInfo } from "../../bus/media-info.ts";
import type { KernelContext } from "../../context/kernel-context.ts";
import type { Transmuxer } from "../../stream/transmuxer.ts";
import type { KernelBase } from "../kernel-base.ts";
import type { CanvasCore } from "./canvas-cores.ts";

/**
 * What the parts of the media-source core share. One that needs little of it, or of the kernel's context,
 * names what it needs.
 */
export interface MseCore<Needs extends keyof KernelContext = keyof KernelContext>
  extends Pick<KernelBase, "emit" | "internalSeek" | "waitState"> {
  readonly context: Pick<KernelContext, Needs>;
  /** Absent while nothing is being loaded. */
  readonly transmuxer: Pick<Transmuxer, keyof Transmuxer> | undefined;
  /** Draws what the element can't decode. */
  readonly canvas: CanvasCore | undefined;
  mediaInfo: MediaInfo | undefined;
  /** The playhead is to be set once more as soon as its media are there. */
  seeksOnCanPlay: boolean;
}
