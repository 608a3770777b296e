import {
  getImageInfo,
  hasTooManyPixels,
  isValidFileType,
  mediaTypeOf,
  newUploadId,
  type UploadItem,
} from "#app";
import { openFilm } from "../../upload/read-film.ts";

/** A file that a video is to be made of. */
export interface Material extends UploadItem {
  /** As the user named it. */
  originName: string;
  /** Media type. */
  type: string;
  /** Selected for the video; only what is stored can be. */
  checked: boolean;
  /** Address of a picture. */
  thumbnail?: string;
  /** Of a video, in seconds. */
  duration?: number;
  /** Address of a material that comes from the service. */
  url?: string;
}

const MEGABYTE = 1024 ** 2;
const largest = { image: 10 * MEGABYTE, video: 500 * MEGABYTE };

export const isVideoMaterial = ({ type }: { type: string }) => type.startsWith("video");

/** Makes a tile of a chosen file, under the name by which it is stored. */
export function newMaterial(chosen: File): Material & { file: File } {
  const { name: originName, lastModified } = chosen;
  const type = mediaTypeOf(chosen);
  const random = Math.random().toString(36).slice(2, 6);
  const name = `file_${Date.now()}_${random}.${originName.split(".").at(-1)}`;
  const file = new File([chosen], name, { type, lastModified });
  const status = "preparing";
  return { id: newUploadId(), name, originName, type, file, status, progress: 0, checked: false };
}

/** What a tile shows of its file, or why that can't be used. */
export async function readMaterial(
  file: File,
  acceptedTypes: string,
): Promise<Pick<Material, "thumbnail" | "duration" | "errMsg">> {
  const refused = { errMsg: "Unsupported formats" } as const;
  if (!isValidFileType(file, acceptedTypes)) return refused;
  if (isVideoMaterial(file)) {
    if (file.size > largest.video) return { errMsg: "Please keep video size under 500 MB." };
    return (await readVideo(file)) ?? refused;
  }
  if (file.size > largest.image) return { errMsg: "Please keep image size under 10 MB." };
  const picture = await getImageInfo(file);
  if (!picture) return refused;
  if (hasTooManyPixels(picture)) {
    URL.revokeObjectURL(picture.originUrl);
    return { errMsg: "Please keep images under 120 megapixels." };
  }
  return { thumbnail: picture.originUrl };
}

async function readVideo(file: File) {
  try {
    const { coverUrl, duration } = await openFilm(file);
    return { thumbnail: coverUrl, duration };
  } catch (failure) {
    console.warn(`"${file.name}" can't be read`, failure);
    return undefined;
  }
}
