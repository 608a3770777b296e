import { unescape as decode } from "node:querystring";
import { setImmediate as breathe } from "node:timers/promises";
import { cutDraft } from "#draft";
import type { MultipartUploads } from "./multipart.ts";
import { EVERYBODY, type Objects, type StoredObject } from "./objects.ts";

/** What nothing uses is kept as long: for a form that still shows it, and for an editor that undoes. */
const LONGEST_WAIT = 24 * 60 * 60 * 1000;

/**
 * A project or a job: what belongs to its id is in use, and each object whose key it names. Those of another
 * account it neither keeps nor takes along.
 */
interface User {
  id: string;
  account: string;
}

/** The names of the objects that a user's texts speak of, by the business ids before them. */
type Mentions = ReadonlyMap<string, readonly string[]>;

/** Deletes stored objects with the last thing that uses them, and uploads that nothing ever used. */
export class UnusedObjects {
  /** Records are replaced, never changed. */
  private readonly known = new WeakMap<User, Mentions>();

  /** @param knowsAll false when there are other users, of which nobody knows what they use */
  constructor(
    private readonly objects: Objects,
    private readonly uploads: MultipartUploads,
    private readonly users: () => Iterable<User>,
    private readonly knowsAll = true,
  ) {}

  /** To be told after each end of a user: what it alone has used goes with it. */
  async release(user: User): Promise<void> {
    await this.read(user);
    await this.sweep(this.usedBy([user]));
  }

  /** To be called now and then. */
  async clear(): Promise<void> {
    await this.uploads.dropAbandoned();
    this.objects.forgetHandOuts(Date.now() - LONGEST_WAIT);
    await this.sweep(() => false);
  }

  private async sweep(goesAtOnce: (object: StoredObject) => boolean): Promise<void> {
    const isUsed = await this.findUsed();
    const now = Date.now();
    const isForgotten = ({ unusedSince = now }: StoredObject) =>
      this.knowsAll && unusedSince <= now - LONGEST_WAIT;
    const ended: string[] = [];
    const changed = new Map<string, number | undefined>();
    for (const object of this.objects.all()) {
      const { key, unusedSince } = object;
      if (isUsed(object)) {
        if (unusedSince !== undefined) changed.set(key, undefined);
      } else if (goesAtOnce(object) || isForgotten(object)) ended.push(key);
      else if (unusedSince === undefined) changed.set(key, now);
    }
    // All at once: while one file is being removed, somebody may begin to use another.
    await Promise.all(ended.map((key) => this.objects.delete(key)));
    for (const [key, unusedSince] of changed) {
      this.objects.note(key, unusedSince);
      // Each is a write to the disk, for which everybody waits.
      await breathe();
    }
  }

  private async findUsed(): Promise<(object: StoredObject) => boolean> {
    for (const user of this.users()) await this.read(user);
    return this.usedBy(this.users());
  }

  /** Long drafts take a while, and requests want to be answered in between. */
  private async read(user: User): Promise<void> {
    if (this.known.has(user)) return;
    const keys = new Set<string>();
    for (const text of textsOf(user)) {
      for (const key of keysIn(text)) keys.add(key);
      await breathe();
    }
    this.known.set(user, mentionsOf(keys));
  }

  private usedBy(users: Iterable<User>): (object: StoredObject) => boolean {
    const owners = new Set<string>();
    const mentions = new Map<string, string[]>();
    for (const user of users) {
      owners.add(`${user.account}/${user.id}`);
      for (const [id, names] of this.mentionsOf(user)) {
        const place = `${user.account}/${id}`;
        mentions.set(place, [...(mentions.get(place) ?? []), ...names]);
      }
    }
    return ({ key, account, businessId }) => {
      const [id = "", name = ""] = key.split("/");
      const named = mentions.get(`${account}/${id}`) ?? [];
      const isNamed = named.some((found) => found.startsWith(name));
      return isNamed || owners.has(`${account}/${businessId}`) || account === EVERYBODY;
    };
  }

  private mentionsOf(user: User): Mentions {
    const known = this.known.get(user) ?? mentionsOf(findKeys(user));
    this.known.set(user, known);
    return known;
  }
}

/** The storage keys in a record's texts, each with what stands behind it as far as it could belong to it. */
export function findKeys(record: object): string[] {
  return [...new Set([...textsOf(record)].flatMap(keysIn))];
}

/** All in which a record may name a file, in parts that are soon read. */
function* textsOf(record: object): Generator<string> {
  const drafts: string[] = [];
  yield JSON.stringify(record, (name, value) => {
    // What is said in a film names none.
    if (name === "words") return undefined;
    if (name !== "draft" || typeof value !== "string") return value;
    drafts.push(value);
    return undefined;
  });
  for (const draft of drafts)
    for (const piece of cutDraft(Buffer.from(draft, "base64")))
      yield Buffer.from(piece).toString("utf8");
}

function keysIn(text: string): string[] {
  // What stands behind a key may hold the next one.
  const keys = text.matchAll(/(?=([\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}\/[^?"\\]{1,99}))/g);
  return [...keys].flatMap(([, key]) => key ?? []);
}

function mentionsOf(keys: Iterable<string>): Mentions {
  const found = new Map<string, string[]>();
  for (const key of keys) {
    const [id = "", name = ""] = key.split("/");
    // Addresses may have it encoded.
    found.set(id, [...(found.get(id) ?? []), name, decode(name)]);
  }
  return found;
}
