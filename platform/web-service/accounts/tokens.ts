import { randomBytes } from "node:crypto";
import type { Collection } from "../records/collection.ts";
import { digest } from "../records/digest.ts";

export interface TokenRecord {
  account: string;
  expires: number;
}

const DAY = 24 * 60 * 60 * 1000;
const LIFE = 30 * DAY;

/** Bearer tokens. Only their digests are kept, so the data folder signs nobody in. */
export class Tokens {
  constructor(private readonly records: Collection<TokenRecord>) {}

  issue(account: string): string {
    this.records.deleteAll(({ expires }) => expires <= Date.now());
    const token = randomBytes(32).toString("base64url");
    this.records.put(digest(token), { account, expires: Date.now() + LIFE });
    return token;
  }

  /** The id of the account that the token signs in, unless it is unknown or expired. */
  accountOf(token: string): string | undefined {
    const id = digest(token);
    const record = this.records.get(id);
    const now = Date.now();
    if (!record || record.expires <= now) return undefined;
    // Its life counts from its last use, so that it never ends in the middle of somebody's work.
    if (record.expires < now + LIFE - DAY) this.renew(id, record);
    return record.account;
  }

  /** The token is good without it: on a full disk, the user has to get in to delete something. */
  private renew(id: string, record: TokenRecord): void {
    try {
      this.records.put(id, { ...record, expires: Date.now() + LIFE });
    } catch (error) {
      console.error(error);
    }
  }

  /** Ends every sign-in of the account. */
  expireAll(account: string): void {
    this.records.deleteAll((record) => record.account === account);
  }

  expire(token: string): void {
    this.records.delete(digest(token));
  }
}
