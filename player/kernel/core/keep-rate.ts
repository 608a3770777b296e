import type { KernelContext } from "../context/kernel-context.ts";

/**
 * Media elements forget the viewer's speed with every address, also when the same film goes on. Live
 * streams have a speed of the kernel's own.
 */
export function keepPlaybackRate(
  { live, video }: Pick<KernelContext, "live" | "video">,
  changeAddress: () => void,
): void {
  const { playbackRate } = video;
  changeAddress();
  if (!live) video.playbackRate = playbackRate;
}
