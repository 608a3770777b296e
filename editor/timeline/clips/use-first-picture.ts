import { useQuery } from "@tanstack/react-query";
import { getVideoInfo } from "#app";
import { mediaAddress } from "./media-address.ts";

/** An early picture of a film for which the service has made none. Each film is read once. */
export function useFirstPicture(path: string): { picture?: string; isPending: boolean } {
  const { data, isPending } = useQuery({
    queryKey: ["first-picture", path],
    queryFn: async () => (await getVideoInfo(mediaAddress(path))).thumbnail,
    staleTime: Number.POSITIVE_INFINITY,
    retry: false,
  });
  return { picture: data, isPending };
}
