import { randomUUID } from "node:crypto";
import type { UserPreferences } from "#app/contract";
import type { Collection } from "../records/collection.ts";

export interface Account {
  id: string;
  /** In lower case; empty when an identity provider gave none. */
  email: string;
  nickname: string;
  /** Absent while the account signs in through an identity provider only. */
  passwordHash?: string;
  /** Who the account is elsewhere, as "Google:subject". */
  identities: string[];
  preferences: UserPreferences;
}

export class Accounts {
  constructor(private readonly records: Collection<Account>) {}

  get(id: string): Account | undefined {
    return this.records.get(id);
  }

  withEmail(email: string): Account | undefined {
    return email === "" ? undefined : this.records.find((account) => account.email === email);
  }

  withIdentity(identity: string): Account | undefined {
    return this.records.find(({ identities }) => identities.includes(identity));
  }

  create(known: Partial<Account>): Account {
    const account = {
      id: randomUUID(),
      email: "",
      nickname: "",
      identities: [],
      preferences: {},
      ...known,
    };
    this.records.put(account.id, account);
    return account;
  }

  /** Changes what is stored now, which may be newer than the record that the caller read. */
  update(id: string, change: Partial<Omit<Account, "id">>): void {
    const account = this.records.get(id);
    if (account) this.records.put(id, { ...account, ...change });
  }
}
