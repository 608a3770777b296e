import type { WebglImage } from "../../engine/native-image.ts";

/**
 * The results of all fetches, in order, once every one has settled. When some fail, the images of the
 * others are destroyed and the first failure is passed on.
 */
export async function gatherImages<Unit extends { image: WebglImage }>(
  fetches: Promise<Unit[]>[],
): Promise<Unit[]> {
  let failure: { error: unknown } | undefined;
  const results = await Promise.all(
    fetches.map((fetch) =>
      fetch.catch((error: unknown): Unit[] => {
        failure ??= { error };
        return [];
      }),
    ),
  );
  const units = results.flat();
  if (!failure) return units;
  for (const { image } of units) image.destroy();
  throw failure.error;
}
