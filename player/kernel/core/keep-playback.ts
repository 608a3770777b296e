import type { KernelContext } from "../context/kernel-context.ts";

// With every address a media element forgets where it was and how fast it played.

/** The next address goes on here. Before anything has played, it still begins where it was told to. */
export function keepPosition({ stat, currentTime }: Pick<KernelContext, "stat" | "currentTime">) {
  if (currentTime > 0) stat.startFrom(currentTime);
}

/** The same film goes on at the viewer's speed. Live streams have a speed of the kernel's own. */
export function keepPlaybackRate(
  { live, video }: Pick<KernelContext, "live" | "video">,
  changeAddress: () => void,
): void {
  const { playbackRate } = video;
  changeAddress();
  if (!live) video.playbackRate = playbackRate;
}
