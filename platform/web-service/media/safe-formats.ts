import { MOST_PIXELS } from "#app/contract";

/**
 * Films, pictures and plain sound only, and none that fills the memory. An uploaded playlist would make
 * ffmpeg open whatever files and addresses it names.
 */
export const safeFormats = [
  "-format_whitelist",
  "mov,matroska,webm,avi,flv,mpegts,mpeg,png_pipe,apng,jpeg_pipe,webp_pipe,bmp_pipe,gif,wav",
  "-max_pixels",
  String(MOST_PIXELS),
];
