/** A picture of a film, for where it has no cover; empty when none can be taken. */
export async function getVideoFrameCover(_videoUrl: string): Promise<string> {
  return "";
}

/** Lets go of all pictures taken so far. Harmless at any time. */
export function releaseVideoFrameCovers(): void {}
