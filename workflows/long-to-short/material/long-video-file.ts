import { isValidFileType, mediaTypeOf } from "#app";
import type { SourceText } from "#i18n";
import { openFilm } from "../../upload/read-film.ts";

/** Also what the file picker offers. */
export const LONG_VIDEO_TYPES = "video/mp4,video/quicktime,video/mov";
/** In milliseconds. */
const MAX_LONG_VIDEO_DURATION = 60 * 60_000;

const UNSUPPORTED = "Unsupported formats";
const TOO_LONG = "Failed. Please keep under 60 mins. Limited will be relaxed soon.";

interface LongVideoFile {
  /** In milliseconds; 0 for a file that isn't one. */
  duration: number;
  /** A picture of it; empty when the browser can't show the film. */
  thumbnail: string;
  /** Why the file is refused. */
  error?: SourceText;
}

/** Looks into a chosen file. */
export async function readLongVideo(file: File): Promise<LongVideoFile> {
  const error = isValidFileType(file, LONG_VIDEO_TYPES) ? undefined : UNSUPPORTED;
  if (!mediaTypeOf(file).startsWith("video/"))
    return { duration: 0, thumbnail: "", error: UNSUPPORTED };
  try {
    const film = await openFilm(file);
    const duration = Math.round(1000 * film.duration);
    const isTooLong = duration > MAX_LONG_VIDEO_DURATION;
    return { duration, thumbnail: film.coverUrl, error: isTooLong ? TOO_LONG : error };
  } catch (failure) {
    console.warn(`"${file.name}" can't be read`, failure);
    return { duration: 0, thumbnail: "", error: UNSUPPORTED };
  }
}
