import { extractFileNameFromUrl } from "#app";
import type { VisualItem } from "#app/contract";
import { blockmere } from "../preview/engine/blockmere.ts";

/** Bytes of the engine's memory that are left for videos which the user may never add. */
let room = 64 * 1024 ** 2;
const offered = new Set<string>();

/**
 * Keeps a video that the user points at in the engine, so that it plays at once when it is added. When
 * there is no more room, videos play from their addresses.
 */
export async function keepHoveredVideo({ url, width, height }: VisualItem): Promise<void> {
  if (offered.has(url)) return;
  offered.add(url);
  try {
    const { headers } = await fetch(url, { method: "HEAD" });
    const size = Number(headers.get("Content-Length")) || Number.POSITIVE_INFINITY;
    if (size > room) return;
    room -= size;
    const filePath = extractFileNameFromUrl(url);
    await blockmere.storeFile({ url, filePath, assetInfo: { width, height } });
  } catch (error) {
    console.warn("The video will play from its address:", error);
  }
}

/** Where the video is played from: the engine's file, or its address. */
export function playedAddressOf({ url }: VisualItem): string {
  const filePath = extractFileNameFromUrl(url);
  // Another video may have the same name.
  return blockmere.getAbsoluteUrl(filePath) === url ? filePath : url;
}
