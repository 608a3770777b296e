import { calcVideoFileDuration, isValidFileType, releaseVideo, seekVideo } from "#app";
import { readFilmLength } from "./film-length.ts";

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

/** Takes any film, since the service can read more than the browser; rejects for what shows no pictures. */
export async function openFilm(file: File): Promise<FilmFile> {
  const { videoElement: video } = await calcVideoFileDuration(file);
  try {
    const duration = video && isWhollyKnown(video) ? video.duration : await readFilmLength(file);
    if (!(duration > 0)) throw new Error("The file has no duration");
    return { file, duration, coverUrl: video?.videoWidth ? await takeCover(video) : "" };
  } finally {
    if (video) releaseVideo(video);
  }
}

/**
 * Whether the browser shows the film, and from 0 on. Of one that begins later, as a part of a live stream
 * does, it counts the time before, and a film that was recorded in a browser may have no length.
 */
const isWhollyKnown = ({ videoWidth, currentTime, duration }: HTMLVideoElement) =>
  videoWidth > 0 && currentTime === 0 && duration < Number.POSITIVE_INFINITY;

async function takeCover(video: HTMLVideoElement): Promise<string> {
  try {
    await seekVideo(video, video.currentTime + 1);
    return drawThumbnail(video);
  } catch (error) {
    console.warn("A film has a damaged picture", error);
    return "";
  }
}

/** At most a third of the film's size, within a box that lies or stands as the film does. */
export function thumbnailSize(width: number, height: number): { width: number; height: number } {
  const [boxWidth, boxHeight] = width < height ? [360, 640] : [640, 360];
  const scale = Math.min(boxWidth / width, boxHeight / height, 1 / 3);
  return { width: Math.floor(width * scale), height: Math.floor(height * scale) };
}

function drawThumbnail(video: HTMLVideoElement): string {
  const canvas = document.createElement("canvas");
  Object.assign(canvas, thumbnailSize(video.videoWidth, video.videoHeight));
  canvas.getContext("2d")?.drawImage(video, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL("image/jpeg");
}
