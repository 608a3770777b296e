import { posix } from "node:path";
import { unescape as decode } from "node:querystring";
import type { LinkVideo } from "#app/contract";
import { readMediaFacts, takeCover } from "../media/media-facts.ts";
import type { Objects } from "../object-storage/objects.ts";
import { type FetchLimits, fetchFile } from "./fetch-file.ts";
import { makeSeekable } from "./make-seekable.ts";

/** The page waits for a minute. */
const limits: FetchLimits = { mostBytes: 4 * 1024 ** 3, time: 50_000 };

interface LinkOwner {
  account: string;
  objects: Objects;
  /** Of the service, as its user knows it. */
  origin: string;
  /** Origins in private networks that may be asked all the same. */
  trusted?: ReadonlySet<string>;
}

/** Stores the film that a link leads to, as if the account had uploaded it. Rejects for anything else. */
export async function importFilm(
  address: string,
  { account, objects, origin, trusted }: LinkOwner,
): Promise<LinkVideo> {
  const link = new URL(address);
  const inTime = AbortSignal.timeout(limits.time);
  const fetched = await fetchFile(link, objects.files, limits, trusted);
  const file = await makeSeekable(fetched, objects.files, inTime);
  const { duration, picture } = await lookInto(objects.files.pathOf(file.name)).catch(
    async (error) => {
      await objects.files.remove([file.name]);
      throw error;
    },
  );
  const { base, name } = posix.parse(decode(link.pathname));
  const title = name || link.hostname;
  const { businessId, keys } = objects.handOut(account, [file === fetched ? base : `${title}.mkv`]);
  const [film] = keys;
  if (!film) throw new Error("The film got no key");
  await objects.store(film, file);
  const cover = await objects.add(account, businessId, "cover.jpg", picture);
  return {
    file_id: businessId,
    file_bs_key: film.key,
    title,
    duration: Math.round(1000 * duration),
    cover_url: objects.addressOf(cover.key, origin),
    size: file.size,
  };
}

async function lookInto(path: string) {
  const film = await readMediaFacts(path);
  if (film.duration === 0) throw new Error("A picture is no film");
  return { duration: film.duration, picture: await takeCover(path, film) };
}
