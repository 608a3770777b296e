import { calcVideoFileDuration, isValidFileType, releaseVideo, seekVideo } from "#app";

export interface FilmLimits {
  /** In bytes. A film of exactly this size is refused. */
  maxSize: number;
  /** In seconds. A film of exactly this length is refused. */
  maxDuration: number;
}

export interface FilmFile {
  file: File;
  /** In seconds. */
  duration: number;
  /** A picture of the film as a data address; empty when the browser can't show the film. */
  coverUrl: string;
}

/** What the file picker offers. */
export const FILM_TYPES = ".mp4,.mov";

/** Looks into a chosen file; rejects when it is no film within the limits. */
export async function readFilm(
  file: File,
  { maxSize, maxDuration }: FilmLimits,
): Promise<FilmFile> {
  if (!isValidFileType(file, FILM_TYPES)) throw new Error("The file is of another type");
  if (file.size >= maxSize) throw new Error("The file is too large");
  const film = await openFilm(file);
  if (!(film.duration < maxDuration)) throw new Error(`It lasts ${film.duration} s`);
  return film;
}

/** Rejects when the browser can't play the file. */
export async function openFilm(file: File): Promise<FilmFile> {
  const { duration, videoElement } = await calcVideoFileDuration(file);
  if (!videoElement) throw new Error("The file can't be read");
  try {
    if (!(duration > 0)) throw new Error("The file has no duration");
    await seekVideo(videoElement, 1);
    return { file, duration, coverUrl: drawThumbnail(videoElement) };
  } finally {
    releaseVideo(videoElement);
  }
}

/** At most a third of the film's size, within a box that lies or stands as the film does. */
export function thumbnailSize(width: number, height: number): { width: number; height: number } {
  const [boxWidth, boxHeight] = width < height ? [360, 640] : [640, 360];
  const scale = Math.min(boxWidth / width, boxHeight / height, 1 / 3);
  return { width: Math.floor(width * scale), height: Math.floor(height * scale) };
}

function drawThumbnail(video: HTMLVideoElement): string {
  // Films of many phones play without a picture here; the service can show them.
  if (video.videoWidth === 0) return "";
  const canvas = document.createElement("canvas");
  Object.assign(canvas, thumbnailSize(video.videoWidth, video.videoHeight));
  canvas.getContext("2d")?.drawImage(video, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL("image/jpeg");
}
