/** Copies what a video element shows; nothing while it has no picture. */
export function copyPicture(
  video: HTMLVideoElement,
  colorSpace?: PredefinedColorSpace,
): ImageData | undefined {
  const { videoWidth, videoHeight } = video;
  if (videoWidth === 0 || videoHeight === 0) return undefined;
  const canvas = new OffscreenCanvas(videoWidth, videoHeight);
  const context = canvas.getContext("2d", {
    willReadFrequently: true,
    ...(colorSpace && { colorSpace }),
  });
  context?.drawImage(video, 0, 0, videoWidth, videoHeight);
  return context?.getImageData(0, 0, videoWidth, videoHeight);
}
