import { LiveShiftType, VeskPlayerKernel } from "#player/kernel";
import { isHls } from "../util/addresses.ts";

/** An element for pictures, without sound, or for sound. */
export function newVideo(hasPictures: boolean): HTMLVideoElement {
  const video = document.createElement("video");
  video.crossOrigin = "anonymous";
  video.preload = "auto";
  video.muted = hasPictures;
  // A browser has six connections to one server. With "auto", a film that waits for its time keeps one.
  video.addEventListener("loadedmetadata", () => {
    video.preload = "metadata";
  });
  video.addEventListener("emptied", () => {
    video.preload = "auto";
  });
  return video;
}

/** What loads a web address into an element of `newVideo`. */
export function newLoader(video: HTMLVideoElement, address: string): VeskPlayerKernel {
  return new VeskPlayerKernel(video, {
    src: address,
    // It seeks twice as fast by itself as through buffers that the kernel fills.
    nativeFirst: true,
    adjustFragTime: false,
    // The preview draws from the element, which has no picture of what is decoded elsewhere.
    wasmDecoderEnabled: false,
    // The sound of a film is wanted also where its pictures can't be shown.
    videoEnabled: video.muted,
    ...(isHls(address) && { liveShiftType: LiveShiftType.VESK }),
  });
}
