import { useQuery } from "@tanstack/react-query";
import { getVideoInfo } from "#app";
import type { FilmClip, StickerClip } from "../../model/track-model.ts";
import { mediaAddress } from "./media-address.ts";

/** Milliseconds from try to try, at most: the preview shows a film that can be had again as soon. */
const LONGEST_REST = 5000;

type VisualClip = FilmClip | StickerClip;

interface FirstPicture {
  /** Its address. */
  picture?: string;
  /** The file couldn't be read so far. It is tried again now and then, as it is for the preview. */
  hasFailed: boolean;
}

/** A picture, or an early one of a film for which the service has made none. Each file is read once. */
export function useFirstPicture({ type, path }: VisualClip): FirstPicture {
  const { data, failureCount } = useQuery({
    queryKey: ["first-picture", path],
    queryFn: () => readFirstPicture(type, mediaAddress(path)),
    staleTime: Number.POSITIVE_INFINITY,
    retry: true,
    retryDelay: (failures) => Math.min(1000 * 2 ** failures, LONGEST_REST),
  });
  return { picture: data, hasFailed: failureCount > 0 };
}

async function readFirstPicture(type: VisualClip["type"], address: string): Promise<string> {
  if (type !== "image") return (await getVideoInfo(address)).thumbnail;
  const image = new Image();
  image.src = address;
  await image.decode();
  return address;
}
